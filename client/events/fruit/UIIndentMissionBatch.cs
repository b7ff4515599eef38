namespace Tidewarden.Client;

/// <summary>How many orders are done, and the box for all of them.</summary>
public sealed class UIIndentMissionBatch : Component
{
    [Bound] private Image _imgFill = null!;
    [Bound] private Text _txtBatchSchedule = null!;
    [Bound] private Button _btnBatch = null!;
    [Bound] private Skeleton _spineBox = null!;
    [Bound] private Node _goBoxEffect = null!, _goRewards = null!;
    [Bound] private RewardPreviewItem[] _rewards = [];

    private RewardData _reward = new();

    private string BackName => $"{nameof(UIIndentMissionBatch)}.{Node.Name}";

    public void Init(IndentMissionBatchData batch)
    {
        Node.SetActive(true);
        _reward = batch.Reward;
        _imgFill.Fill = batch.FloatMissionSchedule;
        _txtBatchSchedule.Value = batch.StringMissionSchedule;
        _spineBox.Play("loop", loop: true);
        _spineBox.Frozen = batch.BatchStatus != IndentMissionBatchData.Status.Reach;
        _goBoxEffect.SetActive(!_spineBox.Frozen);
        HideRewardTip();
    }

    public void Hide()
    {
        HideRewardTip();
        Node.SetActive(false);
    }

    protected override void Awake()
    {
        _btnBatch.Clicked += OnBtnBatchClick;
        _goBoxEffect.SetActive(false);
    }

    protected override void OnDisable() => HideRewardTip();

    private void OnBtnBatchClick()
    {
        switch (IndentMissionMgr.Instance.Status)
        {
            case IndentMissionBatchData.Status.Reach:
                IndentMissionMgr.Instance.RequestBatchReward();
                break;
            case IndentMissionBatchData.Status.Collecting when _goRewards.Active:
                HideRewardTip();
                break;
            case IndentMissionBatchData.Status.Collecting:
                _goRewards.SetActive(true);
                EventCenter.Invoke(EventNames.OpenWindow, new BackInfo(BackName) { close = HideRewardTip });
                _reward.ShowForRewardPreviewItem(_rewards);
                break;
        }
    }

    private void HideRewardTip()
    {
        if (!_goRewards.Active) return;
        _goRewards.SetActive(false);
        EventCenter.Invoke(EventNames.CloseWindow, new BackInfo(BackName));
    }
}
