namespace Tidewarden.Client;

/// <param name="ResultDesc">Shown as it stands: it may be a gateway's.</param>
public sealed record UPayResultData(bool ResultStatus, string ResultDesc);

/// <summary>Tells how a local payment went.</summary>
public sealed class UIPayResultPanel : UIWin<UPayResultData>
{
    [Bound] private Button _confirmButton = null!;
    [Bound] private Image _statusIcon = null!;
    [Bound] private Text _descText = null!;

    /// <summary>Failure, success.</summary>
    [Bound] private List<Sprite> _statusSprites = [];

    public static IEnumerator Show(UPayResultData param, Action<object?>? callback) =>
        UIManager.Instance.OpenWin(WinID.UIPayResultPanel, callback, param);

    internal static void ShowFailure(string text) => CoroutineProxy.Start(Show(new UPayResultData(ResultStatus: false, text), null));

    protected override void OnAwake() => _confirmButton.Clicked += CloseWithoutParam;

    protected override void OnOpen(UPayResultData result)
    {
        _statusIcon.Sprite = _statusSprites[result.ResultStatus ? 1 : 0];
        _descText.Value = result.ResultDesc;
        AudioPlayer.Play(result.ResultStatus ? "PayDone.mp3" : "PayRefused.mp3");
    }

    [WindowSample(WinID.UIPayResultPanel)]
    private static UPayResultData Sample() => new(ResultStatus: true, Language.GetText("UIPay.PaySuccessDesc"));
}
