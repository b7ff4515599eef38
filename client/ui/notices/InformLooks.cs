namespace Tidewarden.Client;

/// <summary>What each kind of notice looks like on its banner: title, picture and small icons. The template holds the table.</summary>
public sealed class InformLooks : Component
{
    [Bound] private Text _title = null!;
    [Bound] private Image _ground = null!;
    [Bound] private Image _picture = null!;

    /// <summary>Switched off; copied beside itself for each small icon.</summary>
    [Bound] private Image _petIcon = null!;

    [Bound] private List<Kind> _kinds = [];

    public void Dress(OnlineInformData data)
    {
        if (_kinds.Find(kind => kind.type == data.Type) is { } look)
        {
            _title.Value = Language.GetText(look.title);
            _ground.Sprite = look.ground;
            _picture.Sprite = look.picture;
            look.effect?.SetActive(true);
        }

        foreach (ConfirmMsgType type in data.iconList)
        {
            if (PetAndPropSpriteAssets.GetSprite(type) is not { } icon) continue;
            Image shown = _petIcon.Copy(_petIcon.Node.Parent);
            shown.Sprite = icon;
            shown.Node.SetActive(true);
        }
    }

    private sealed class Kind
    {
        [Bound] public HandleType type = default;
        [Bound] public string title = "";
        [Bound] public Sprite ground = null!;
        [Bound] public Sprite picture = null!;
        [Bound] public Node? effect = null;
    }
}
