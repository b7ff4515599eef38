namespace Tidewarden.Client;

/// <summary>Asks whether the tutorial is really to be skipped.</summary>
public sealed class SkipConfirm : Component
{
    [Bound] private Node Container = null!;
    [Bound] private Button _skipButton = null!, _cancelButton = null!;

    private Routine? _skipping;

    /// <summary>True while the question is on the screen, and after a yes until the tutorial has been skipped.</summary>
    public bool IsPending => Container.ActiveInTree || _skipping is { IsDone: false };

    public void Show() => Container.SetActive(true);

    public void Hide() => Container.SetActive(false);

    /// <summary>Skips the tutorial, in a routine that does not belong to the overlay: the overlay's own routines end with the guide.</summary>
    public void OnSkip() => _skipping = CoroutineProxy.Start(Skip());

    public void OnCancel() => Hide();

    protected override void Awake()
    {
        _skipButton.Clicked += OnSkip;
        _cancelButton.Clicked += OnCancel;
    }

    private IEnumerator Skip()
    {
        Hide();
        yield return GuideServerNew.SkipGuide();
    }
}
