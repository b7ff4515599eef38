namespace Tidewarden.Client;

/// <summary>A button of the crew. It flashes at a click, even when no order can be given, and takes no second click too soon after it.</summary>
public abstract class UIUnionCompetitionButton : Component
{
    [Bound] private Skeleton _clickAnimation = null!;

    private ButtonWithCd _buttonCd = null!;

    protected Skeleton ClickAnimation => _clickAnimation;

    public void PlayClickAnimation()
    {
        _clickAnimation.Node.SetActive(true);
        _clickAnimation.Completed -= OnClickAnimationEnd;
        _clickAnimation.Completed += OnClickAnimationEnd;
        _clickAnimation.Play("animation");
    }

    protected override void Awake()
    {
        _buttonCd = Node.Require<ButtonWithCd>();

        // The pause is too short to grey the button for it.
        _buttonCd.SetEnablerFunc(static _ => { }, static _ => { });
        _buttonCd.OnButtonClickCallback += () =>
        {
            if (_buttonCd.IsEnable()) OnClicked();
        };
        _clickAnimation.Node.SetActive(false);
    }

    protected abstract void OnClicked();

    protected abstract void OnClickAnimationEnd(SkeletonPlay play);
}
