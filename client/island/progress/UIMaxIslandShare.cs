namespace Tidewarden.Client;

/// <summary>The two lines as the window of the last island showed them.</summary>
public sealed record MaxIslandShareParam(string rank, string islandDesc);

/// <summary>A photograph of the last island with the player's name and rank, to be shared.</summary>
public sealed class UIMaxIslandShare : UIWin
{
    private const int NameLength = 5;

    /// <summary>The part of the screen that is shared.</summary>
    [Bound] private Rect _transScreenshot = null!;
    [Bound] private Button _btnShare = null!;
    [Bound] private Node _rawImg = null!;

    /// <summary>The photographer's camera, placed from the middle of the island.</summary>
    [Bound] private Template _goBgPrefab = null!;
    [Bound] private Text _rank = null!;
    [Bound] private Text _desc = null!;
    [Bound] private PlayerInfoUI _userName = null!;
    [Bound] private Animator _anim = null!;

    private Node? _caremaObj;

    /// <summary>Called by the clip that shows it.</summary>
    public void OnAnimFinish() => _anim.Enabled = false;

    protected override void OnAwake()
    {
        _btnShare.Clicked += () => ImgLocalShareMgr.Instance.Share(_transScreenshot, ShareType.IslandMax, OnShared);
        _caremaObj = _goBgPrefab.Instantiate(null, active: false);
        _caremaObj.Position = MainSceneLayout.Home;
        _rawImg.Add<CameraPicture>(picture => picture.Camera = _caremaObj.GetBelow<Camera>()!);
    }

    protected override void OnOpen(object? openParams)
    {
        var param = openParams as MaxIslandShareParam;
        _desc.Value = param?.islandDesc ?? "";
        _rank.Value = param?.rank ?? "";
        _userName.Init(new PlayerInfoUI.PlayerInfoUIParam(Global.userData.BaseData, NameLength, WithRemarkName: false));
        PlayAnim();
    }

    protected override void OnWinDestroy() => _caremaObj.Alive()?.Destroy();

    [WindowSample(WinID.UIMaxIslandShare)]
    private static MaxIslandShareParam Sample() =>
        new(Language.GetText("UI.IslandMax.rank", 7), Language.GetText("UI.IslandMax.FinshAll", IslandAsset.GetIslandNameById(30)));

    private void PlayAnim()
    {
        Run(ScreenshotAndShowAnim());
        AudioPlayer.Play("Screenshot.mp3");
    }

    // The picture keeps what its camera drew last.
    private IEnumerator ScreenshotAndShowAnim()
    {
        _anim.Enabled = false;
        _caremaObj?.SetActive(true);
        do yield return Wait.EndOfFrame;
        while (!_rawImg.Require<CameraPicture>().IsTaken);
        _caremaObj?.SetActive(false);
        _anim.Enabled = true;
        _anim.Replay();
    }

    private void OnShared(bool succeeded)
    {
        if (!succeeded) TopTip.Show(Language.GetText("Feed.false"));
        Close();
    }
}
