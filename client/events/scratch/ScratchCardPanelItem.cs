using pb;

namespace Tidewarden.Client;

/// <summary>The card itself: three lucky numbers and six fields. Its window decides what happens when.</summary>
public sealed class ScratchCardPanelItem : Component
{
    /// <summary>The fewest and the most seconds between the multiplier's flights to two winning fields.</summary>
    [Bound] public float flyRandomMin, flyRandomMax = 0.1f;

    [Bound] private Node _scratchNumsTrans = null!;
    [Bound] private Node _rewardNumsTrans = null!;
    [Bound] private Template _scratchItem = null!;
    [Bound] private Template _rewardItem = null!;
    [Bound] private Animator _panelMaskAnim = null!;

    private readonly List<ScratchLuckyNumItem> _rewardNumItemList = [];
    private readonly List<ScratchItem> _scratchItemList = [];

    /// <summary>A routine: on a curve to the target, shrinking to half.</summary>
    public static IEnumerator FlyAction(Rect flyRect, Node target, float seconds, Ease ease, Action? callBack)
    {
        Node flyer = flyRect.Node;
        Vector3 start = flyer.LocalPosition, end = flyer.Parent!.ToLocal(target.Position);
        var control = new Vector3(start.X + 0.35f * (end.X - start.X), end.Y + 200, 0);
        yield return Tween.To(0f, 1f, seconds, t =>
        {
            flyer.LocalPosition = Bezier.GetPoint(start, control, end, t);
            flyer.LocalScale = new Vector3(1 - 0.5f * t);
        }).Eased(ease).For(flyer);
        callBack?.Invoke();
    }

    public void InitContents(IReadOnlyList<int> luckyNums, IReadOnlyList<ScratchCardPosition> fields, Action<int> scratchOverCallback)
    {
        CheckChilds(luckyNums.Count, fields.Count);
        for (int i = 0; i < Math.Min(_rewardNumItemList.Count, luckyNums.Count); i++)
            _rewardNumItemList[i].InitText(luckyNums[i]);
        for (int i = 0; i < Math.Min(_scratchItemList.Count, fields.Count); i++)
            _scratchItemList[i].Init(fields[i], scratchOverCallback);
    }

    public void FreshScratchPosition(int position) => _scratchItemList.ElementAtOrDefault(position)?.Fresh();

    public void PlayInitAnim()
    {
        foreach (ScratchLuckyNumItem number in _rewardNumItemList) number.PlayAnim("Init");
        foreach (ScratchItem field in _scratchItemList) field.PlayAnimation("Init");
    }

    /// <summary>A routine.</summary>
    public IEnumerator ShowScratchItems(float gap)
    {
        AudioPlayer.Play("ScratchCardItemsShow.mp3");
        foreach (ScratchItem field in _scratchItemList)
        {
            field.PlayAnimation("showOut");
            yield return Wait.Seconds(gap);
        }
    }

    /// <summary>A routine.</summary>
    public IEnumerator ShowLuckyText(float gap)
    {
        foreach (ScratchLuckyNumItem number in _rewardNumItemList)
        {
            number.PlayAnim("showOut");
            yield return Wait.Seconds(gap);
        }
    }

    public void PlayLuckyNumReward(int num)
    {
        foreach (ScratchLuckyNumItem number in _rewardNumItemList)
        {
            if (number.LuckyNum == num) number.PlayAnim("rotate");
        }
    }

    public void PlayMaskEffect() => SetMask(true);

    public void HideMask() => SetMask(false);

    public void PlayScratchItemReward()
    {
        foreach (ScratchItem field in _scratchItemList) field.PlayGetReward();
    }

    /// <summary>The multiplier flies to each winning field.</summary>
    public void PlayMutipleEffect(Node flyGo, int mutipleNum, float flyTime)
    {
        Run(FlyToAll());

        IEnumerator FlyToAll()
        {
            foreach (ScratchItem field in _scratchItemList.Where(field => field.HasReward))
            {
                Node flyer = flyGo.Copy(flyGo.Parent);
                flyer.SetActive(true);
                Run(FlyAction(flyer.EnsureRect(), field.Node, flyTime, Ease.InCubic, () =>
                {
                    flyer.Destroy();
                    field.PlayEffect(mutipleNum);
                }));
                yield return Wait.Seconds(Chance.Show.Range(flyRandomMin, flyRandomMax));
            }
        }
    }

    /// <summary>The finger points at a field that is still covered.</summary>
    public void ShowGuide()
    {
        if (!Node.ActiveInTree) return;
        if (_scratchItemList.Find(field => field.CanScratch) is { } covered)
        {
            GuideMgr.Instance.SetTarget(GuideTargetID.ScratchCardItem, covered.Node);
            ScratchCardMgr.Instance.canShowGuide = true;
        }

        GuideMgr.Instance.ActiveGuide(GuideID.ScratchCard);
    }

    private void CheckChilds(int rewardCount, int scratchCount)
    {
        if (_rewardNumItemList.Count == 0)
        {
            for (int i = 0; i < rewardCount; i++)
                _rewardNumItemList.Add(_rewardItem.Instantiate<ScratchLuckyNumItem>(_rewardNumsTrans));
        }

        if (_scratchItemList.Count == 0)
        {
            for (int i = 0; i < scratchCount; i++)
                _scratchItemList.Add(_scratchItem.Instantiate<ScratchItem>(_scratchNumsTrans));
        }

        foreach (ScratchItem field in _scratchItemList)
            field.IsCardCovered = () => _scratchItemList.Exists(static other => other.CanScratch);
    }

    private void SetMask(bool show)
    {
        if (_panelMaskAnim.IsRunning) _panelMaskAnim.SetBool("IsDark", show);
        foreach (ScratchItem field in _scratchItemList) field.SetMask(show);
    }
}
