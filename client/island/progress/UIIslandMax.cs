namespace Tidewarden.Client;

/// <summary>Congratulates a player who has finished the last island, with their rank among all who did.</summary>
public sealed class UIIslandMax : UIWin
{
    [Bound] private Text _rank = null!;
    [Bound] private Text _countDown = null!;
    [Bound] private Text _maxIsland = null!;
    [Bound] private Template _effectPre = null!;
    [Bound] private Button _cameraBtn = null!;

    private Node? _effect;

    private static IslandData Record => Global.islandData;

    protected override void OnAwake()
    {
        _cameraBtn.Clicked += OpenMaxIslandShareUI;
        SetMaskAlpha(0.7f);
    }

    protected override void OnOpen(object? openParams)
    {
        _rank.Value = _countDown.Value = _maxIsland.Value = "";
        _cameraBtn.Node.SetActive(false);
        StopRoutines();
        if (Record.maxIslandRank > 0 || Record.newIslandLeftDay > 0) RefreshView();
        else Run(RequestData());
        _effect ??= _effectPre.Instantiate(Node);
        AudioPlayer.Play("NewIslandEffect.mp3");
    }

    protected override void OnClose()
    {
        base.OnClose();
        _effect?.Destroy();
        _effect = null;
    }

    private IEnumerator RequestData()
    {
        HTTPOperation request = HTTP.Submit(URLs.GetMaxIslandRank);
        yield return request;
        if (request.Data is not { } data) yield break;
        Record.maxIslandRank = data.GetInt("rank");
        Record.newIslandLeftDay = data.GetInt("leftDay");
        RefreshView();
    }

    private void RefreshView()
    {
        _maxIsland.Value = Language.GetText("UI.IslandMax.FinshAll", IslandAsset.GetIslandNameById(Record.islandId));
        _rank.Value = Record.maxIslandRank < 1
            ? Language.GetText("UI.IslandMax.noRank")
            : Language.GetText("UI.IslandMax.rank", Record.maxIslandRank);
        _countDown.Value = Record.newIslandLeftDay < 1
            ? Language.GetText("UI.IslandMax.noCountDown")
            : Language.GetText("UI.IslandMax.countDown", Record.newIslandLeftDay);
        _cameraBtn.Node.SetActive(true);
    }

    private void OpenMaxIslandShareUI()
    {
        UIManager.Open(WinID.UIMaxIslandShare, new MaxIslandShareParam(_rank.Value, _maxIsland.Value));
        Close();
    }
}
