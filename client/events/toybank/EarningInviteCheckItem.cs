using pb;

namespace Tidewarden.Client;

/// <summary>The card of one stage: its reward, and the friend who has filled it.</summary>
public sealed class EarningInviteCheckItem : EarningCheckItemBase
{
    private const float TakenAlpha = 0.6f, EdgeOn = 0.1f;

    [Bound] private RewardPreviewItem _previewItem = null!;
    [Bound] private Node _noFriendIcon = null!;
    [Bound] private HeadImage _headImage = null!;
    [Bound] private CanvasGroup _playerHead = null!;
    [Bound] private Node _titleNormal = null!, _titleRewarded = null!;
    [Bound] private Node? _specialEffectGo = null;

    /// <summary>Half of a turn.</summary>
    [Bound] private float turnOverTime = 0.2f;

    private EarningInviteCheckItemInfo? _itemInfo;
    private Tween? _tweenSequence;

    private bool IsInRewardState => _itemInfo is { PlayerData: not null, IsRewarded: false };

    private bool CanGetReward => IsInRewardState && EarningOnlineMgr.Instance.CanGetInvitSuccReward;

    public override void SetContent(object? obj)
    {
        _itemInfo = obj as EarningInviteCheckItemInfo;
        if (_itemInfo is null)
        {
            SetDefault();
            return;
        }

        _selfStage = _itemInfo.Stage;
        _previewItem.SetItem(_itemInfo.InviteRewardData);
        SetState(_itemInfo.IsRewarded, _itemInfo.PlayerData is not null, CanGetReward);
    }

    public void SetDefault()
    {
        _previewItem.HideItem();
        SetState(isFinished: false, hasFriend: false, canGet: false);
    }

    /// <summary>Shows what is new on the back.</summary>
    public void PlayOverturnAnim(EarningInviteCheckItemInfo newInfo)
    {
        _tweenSequence?.Stop();
        SetIdleMotion(false);
        AudioPlayer.Play("ToyBankTurn.mp3");
        _tweenSequence = Tween.Sequence()
            .Append(Node.ScaleTo(new Vector3(1, EdgeOn, 1), turnOverTime).Eased(Ease.OutSine))
            .Call(() => SetContent(newInfo))
            .Append(Node.ScaleTo(Vector3.One, turnOverTime).Eased(Ease.OutSine))
            .Call(() => SetIdleMotion(true)).For(Node);
    }

    public override void ClaimReward()
    {
        if (CanGetReward)
        {
            CoroutineProxy.Start(EarningOnlineMgr.Instance.RequestInviteReward(EarningOnlineRewardType.InviteSuccess, _selfStage, isPaid =>
            {
                if (isPaid && !IsDestroyed) SetState(isFinished: true, hasFriend: true, canGet: false);
            }));
        }
        else if (IsInRewardState)
        {
            TopTip.Show(Language.GetText("EarningOnline.Invite.GetRewardLimit"));
        }
    }

    private void SetIdleMotion(bool isOn) => _claimRewardBtn.Node.Get<Animator>()?.Enabled = isOn;

    private void SetState(bool isFinished, bool hasFriend, bool canGet)
    {
        if (hasFriend && _itemInfo?.PlayerData is { } friend) _headImage.SetHead(friend.HeadUrl);
        _headImage.Node.SetActive(hasFriend);
        _noFriendIcon.SetActive(!hasFriend);
        _doneBgGo.SetActive(isFinished);
        _titleRewarded.SetActive(isFinished);
        _unfinishedBgGo.SetActive(!isFinished);
        _titleNormal.SetActive(!isFinished);
        _playerHead.Alpha = isFinished ? TakenAlpha : 1;
        _canRewardHeadGo.SetActive(canGet);
        _canGetRewardEffect.SetActive(canGet);
        _normalHeadGo.SetActive(!canGet);
        _specialEffectGo?.SetActive(!isFinished);
    }
}
