namespace Tidewarden.Client;

/// <summary>What the player has to spend in their union, and the way to the members' ranking.</summary>
public sealed class UIUnionSelfContribution : Component
{
    private const int Steps = 3;
    private const float StepSeconds = 0.1f;

    private readonly Listeners _listeners = new();

    [Bound] private Node _contributionIcon = null!;
    [Bound] private Button _rankBtn = null!;
    [Bound] private Text _descriptionTxt = null!, _contributionNumTxt = null!;

    /// <summary>Animates the number while that counts, and is switched off otherwise.</summary>
    [Bound] private Animator _contributionChangeAni = null!;

    public Node ContributionImgTrans => _contributionIcon;

    public void SetContributionNum(long num) => _contributionNumTxt.Value = $"{num}";

    public void SetDescText(string key) => _descriptionTxt.Value = Language.GetText(key);

    public void ShowHideContributionChangeAni(bool show) => _contributionChangeAni.Enabled = show;

    /// <summary>A routine that counts up in three steps.</summary>
    public IEnumerator PlayChangeNumAni(int startNum, int addNum)
    {
        int shown = startNum;
        int step = addNum / Steps;
        int end = startNum + addNum;
        for (int i = 0; i < Steps; i++)
        {
            shown += step;
            ShowHideContributionChangeAni(true);
            if (shown == end) break;
            SetContributionNum(shown);
            yield return Wait.Seconds(StepSeconds);
        }

        SetContributionNum(end);
        ShowHideContributionChangeAni(false);
    }

    protected override void Awake()
    {
        ShowHideContributionChangeAni(false);
        _rankBtn.Clicked += static () => UIManager.Open(WinID.UIUnionTaskMyRank);
    }

    protected override void OnEnable()
    {
        _listeners.On(PropertyUtils.GetPropertyChangeEventName(PropertyNames.UnionContribution), Show);
        Show();
    }

    protected override void OnDisable()
    {
        _listeners.Clear();
        ShowHideContributionChangeAni(false);
    }

    private void Show() => SetContributionNum(UnionData.Instance.CurrentContribution);
}
