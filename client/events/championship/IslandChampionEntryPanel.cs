namespace Tidewarden.Client;

/// <summary>How to enter, for a player who has not scored yet.</summary>
public sealed class IslandChampionEntryPanel : UIWin
{
    /// <summary>The points' icon in a text.</summary>
    internal const string SocialIcon = "<quadType=prefab id=socialIcon assetId=SocialIcon assetType=objCache w=60 h=60/>";

    [Bound] private Button _closeBtn = null!;
    [Bound] private Button _helpBtn = null!;
    [Bound] private RichText _descText = null!;
    [Bound] private Node _stageGo = null!;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        _helpBtn.Clicked += () => UIManager.Open(WinID.IslandChampionshipSocialTip);
    }

    protected override void OnOpen(object? openParams)
    {
        InitDescText();
        _stageGo.SetActive(IslandChampionshipMgr.Instance.StageRewardOpend);
    }

    private void InitDescText()
    {
        if (IslandChampionshipMgr.Instance.Type == IslandChampionshipType.None) Close();
        else _descText.Value = Language.GetText("IslandChampion.EntryPanel.Tip", SocialIcon);
    }
}
