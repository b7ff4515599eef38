namespace Tidewarden.Client;

/// <summary>A button of the bottom bar with an icon, a name, and a padlock during the novice guide.</summary>
public class NavigationButtonNormal : NavigationButtonBase
{
    private const string ANI_NORMAL = "Normal", ANI_UNLOCK = "Unlock", ANI_LOCK = "Lock";
    private const float HitStepSeconds = 0.15f;

    private Text _name = null!;
    private Node _iconTrans = null!;
    private Animator _lockanimator = null!;

    protected override void InitOperation()
    {
        _name = Node.Require<Text>("Name");
        _lockanimator = Node.Require<Animator>("IconContainer");
        _icon = Node.Require<Image>("IconContainer/Icon");
        _iconTrans = _icon.Node;
    }

    protected override void PalyNavigationIconHitAni()
    {
        Tween.StopAll(_iconTrans);
        Tween.Sequence()
            .Append(_iconTrans.ScaleTo(1.2f, HitStepSeconds).Eased(Ease.OutSine))
            .Append(_iconTrans.ScaleTo(0.95f, HitStepSeconds))
            .Append(_iconTrans.ScaleTo(1, HitStepSeconds))
            .For(_iconTrans);
    }

    protected override void PlayUnlockAni()
    {
        if (_data.IsLockOnNoviceGuide) _lockanimator.Play(ANI_UNLOCK);
    }

    protected override void SetLockInfo()
    {
        bool isLocked = _data.IsLockOnNoviceGuide && Global.userData.IsOnNoviceGuide;
        _lockanimator.Play(isLocked ? ANI_LOCK : ANI_NORMAL);
    }

    protected override void SetName() => _name.Value = Language.GetText("NavigationName." + _data.ID);

    protected override void ExitSelectExtraHandle()
    {
        Tween.StopAll(_iconTrans);
        _iconTrans.LocalScale = Vector3.One;
    }
}
