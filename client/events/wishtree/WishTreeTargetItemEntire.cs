namespace Tidewarden.Client;

/// <summary>A box for the wishes of all players. Once it has fallen, the head of its owner hangs in its place.</summary>
public sealed class WishTreeTargetItemEntire : WishTreeTargetItemBase
{
    private static readonly string[] BoxSpineNames = ["green", "blue", "purple", "red"];

    [Bound] private Node _rewardParentTrans = null!;

    /// <summary>Lies in the row as its first item; further ones are copies.</summary>
    [Bound] private RewardPreviewItem _rewardItemPrefab = null!;
    [Bound] private Node _boxGO = null!;
    [Bound] private HeadImage _headImage = null!;
    [Bound] private HeadClickUtils _headClick = null!;
    [Bound] private Skeleton _boxSpine = null!;
    [Bound] private Node _boxRaycast = null!;
    [Bound] private Node _shine = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];

    protected override WishTreeTargetType Type => WishTreeTargetType.Entire;

    private Node Head => _headClick.Node;

    protected override string CountText(int wishes) => Language.GetText("WishTree.EntireWish.Count", Utils.ShortenMoney(wishes));

    protected override WishTreeTargetBoxStatus GetNewStatus() =>
        Targets.CanGetReward(Target.Id) ? WishTreeTargetBoxStatus.CanGet
        : Data?.entireBoxPlayerDict.ContainsKey(Target.Id) == true ? WishTreeTargetBoxStatus.HasGet
        : Unreached();

    protected override void ShowStatus(WishTreeTargetBoxStatus status)
    {
        bool hasOwner = status == WishTreeTargetBoxStatus.HasGet;
        _boxRaycast.SetActive(!hasOwner);
        _boxGO.SetActive(!hasOwner);
        Head.SetActive(hasOwner);
        _shine.SetActive(status == WishTreeTargetBoxStatus.CanGet);
        if (hasOwner)
        {
            ShowOwner(Data!.entireBoxPlayerDict[Target.Id].PlayerData);
            return;
        }

        string colour = BoxSpineNames[Math.Clamp(Index, 0, BoxSpineNames.Length - 1)];
        _boxSpine.Play($"{(status == WishTreeTargetBoxStatus.CanGet ? "click" : "loop")}_{colour}", loop: true);
    }

    protected override void FillReward(RewardData reward)
    {
        if (_rewardItemList.Count == 0) _rewardItemList.Add(_rewardItemPrefab);
        reward.ShowByAutoLoadPreviewItem(_rewardItemPrefab.Node, _rewardParentTrans, _rewardItemList);
        Run(RebuildSoon());
    }

    private static IEnumerator ComeBack()
    {
        yield return Global.Camera!.Play(CameraStatus.Main);
        yield return WishTreeMgr.Instance.OpenWin();
    }

    private static void CloseTree() => UIManager.Instance.CloseWin(WinID.UIWishTree);

    private void ShowOwner(PlayerBaseData owner)
    {
        _headImage.SetHead(owner.HeadUrl);
        var visit = new CheckIslandInfo(CloseTree, static () => CoroutineProxy.Start(ComeBack()));
        var chat = new HeadClickInfo(Language.GetText("UI.HeadOption.chat"), OpenChat);
        _headClick.Init(new UserHeadInfo(owner), visit, chat, UserCardScene.WishTreeTargetHead);

        void OpenChat()
        {
            CloseTree();
            MyChatMgr.OpenPrivateChat(owner.Uid);
        }
    }

    private IEnumerator RebuildSoon()
    {
        yield return null;
        Layout.RebuildNow(_rewardParentTrans);
    }
}
