using static System.FormattableString;

namespace Tidewarden.Client;

/// <summary>The sea-colour editor's controls: a colour and a reach for each of the five bands of the sea that is in view.</summary>
public sealed class SeaColorPanel : Component
{
    private static readonly Band[] Bands =
    [
        new(sea => sea.SeaDeep, (sea, color) => sea.SeaDeep = color, sea => sea.DeepReach, (sea, reach) => sea.DeepReach = reach),
        new(sea => sea.SeaShallow, (sea, color) => sea.SeaShallow = color, sea => sea.ShallowReach, (sea, reach) => sea.ShallowReach = reach),
        new(sea => sea.SeaShore, (sea, color) => sea.SeaShore = color, sea => sea.ShoreReach, (sea, reach) => sea.ShoreReach = reach),
        new(sea => sea.Foam, (sea, color) => sea.Foam = color, sea => sea.FoamReach, (sea, reach) => sea.FoamReach = reach),
        new(sea => sea.Ring, (sea, color) => sea.Ring = color, sea => sea.RingReach, (sea, reach) => sea.RingReach = reach),
    ];

    [Bound] private SeaColorTransitionEditor _editor = null!;

    /// <summary>One for each band, with the children Swatch, Color and Reach.</summary>
    [Bound] private List<Node> _rows = [];

    [Bound] private Button _record = null!;
    [Bound] private Text _recorded = null!;

    private Climate? _shown;

    protected override void Awake()
    {
        foreach ((Node row, Band band) in _rows.Zip(Bands))
        {
            row.Require<Slider>("Reach").Changed += reach => Change(sea => band.SetReach(sea, reach));
            row.Require<InputField>("Color").Ended += text => Change(sea =>
            {
                Color chosen = Color.TryParse(text, out Color color) ? color : band.Color(sea);
                band.SetColor(sea, chosen);
            });
        }

        _record.Clicked += Record;

        // Another island, or the next login, brings another sea.
        Every(0, 0.5f, () =>
        {
            if (_editor.Sea != _shown) Show();
        });
    }

    private static string HexOf(Color color) =>
        $"#{(int)MathF.Round(color.R * 255):X2}{(int)MathF.Round(color.G * 255):X2}{(int)MathF.Round(color.B * 255):X2}";

    private static string LineOf(SeaColorTransitionEditor.ParmStruct parm) => string.Join(
        " | ",
        parm._statu,
        Both(parm._waterFarColor, parm._waterFarColorRange),
        Both(parm._waterMiddleColor, parm._waterMiddleColorRange),
        Both(parm._waterNearColor, parm._waterNearColorRange),
        Both(parm._edgeWaveColor_1, parm._edgeWaveColor_1_range),
        Both(parm._edgeWaveColor_2, parm._edgeWaveColor_2_range));

    private static string Both(Color color, float reach) => Invariant($"{HexOf(color)} {reach:0.000}");

    private void Change(Action<Climate> change)
    {
        if (_editor.Sea is { } sea) change(sea);
        Show();
    }

    private void Show()
    {
        _shown = _editor.Sea;
        if (_shown is null) return;
        foreach ((Node row, Band band) in _rows.Zip(Bands))
        {
            row.Require<Image>("Swatch").Color = band.Color(_shown);
            row.Require<InputField>("Color").Value = HexOf(band.Color(_shown));
            row.Require<Slider>("Reach").SetSilently(band.Reach(_shown));
        }
    }

    // The records last only as long as the tool, so they are handed to the clipboard too.
    private void Record()
    {
        _editor.RecordData();
        _editor.MakeList();
        _recorded.Value = "Recorded and copied: " + string.Join(", ", _editor.Statuses);
        Device.Clipboard = string.Join('\n', _editor.parms.Select(LineOf));
    }

    private sealed record Band(
        Func<Climate, Color> Color, Action<Climate, Color> SetColor, Func<Climate, float> Reach, Action<Climate, float> SetReach);
}
