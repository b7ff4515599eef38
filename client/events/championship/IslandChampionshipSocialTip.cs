namespace Tidewarden.Client;

/// <summary>Which wheel results score, and how much.</summary>
public sealed class IslandChampionshipSocialTip : UIWin
{
    [Bound] private Popup _innerPopup = null!;
    [Bound] private RichText _socialText = null!;

    /// <summary>Its siblings are the other rows.</summary>
    [Bound] private IslandChampionSocialWheelCfgItem _itemGo = null!;

    private readonly List<IslandChampionSocialWheelCfgItem> _itemList = [];

    protected override void OnAwake()
    {
        _innerPopup.Node.SetActive(false);
        _socialText.Value = Language.GetText("IslandChampion.socialJoin", IslandChampionEntryPanel.SocialIcon);
    }

    protected override void OnOpen(object? openParams)
    {
        Listeners.On<string>(EventNames.SkinUIDownloadComplete, OnSkinDownloadComplete);
        Run(Init()); // each time: another event may have taken the sector of help
        CoroutineProxy.Start(_innerPopup.Show());
    }

    protected override void OnClose()
    {
        base.OnClose();
        CoroutineProxy.Start(_innerPopup.Hide());
    }

    private void OnSkinDownloadComplete(string skinKey)
    {
        if (skinKey == ActivityName.IslandChampion) Run(Init());
    }

    private IEnumerator Init()
    {
        Node parent = _itemGo.Node.Parent!;
        _itemList.Clear();
        foreach (Node row in parent.Children)
        {
            row.SetActive(false);
            _itemList.Add(row.Require<IslandChampionSocialWheelCfgItem>());
        }

        IslandChampionshipMgr manager = IslandChampionshipMgr.Instance;
        if (manager.Data.DictWheelConfig.Count == 0)
        {
            yield return GameStateUtils.ActiveLoadingUntil(manager.RequestBaseData(needShowErrorTips: true));
            if (manager.Data.DictWheelConfig.Count == 0)
            {
                NetUtils.BadNetwork();
                yield break;
            }
        }

        List<string> types = manager.Data.WheelConfigKeyList;
        while (_itemList.Count < types.Count)
        {
            Node copy = _itemGo.Node.Copy(parent);
            _itemList.Add(copy.Require<IslandChampionSocialWheelCfgItem>());
        }

        for (int i = 0; i < types.Count; i++)
        {
            _itemList[i].SetContent(types[i], manager.Data.DictWheelConfig[types[i]]);
            _itemList[i].Node.SetActive(true);
        }
    }
}
