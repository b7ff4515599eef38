namespace Tidewarden.Client;

/// <summary>Asks whether the tutorial is really to be skipped.</summary>
public sealed class SkipConfirm : Component
{
    [Bound] private Node Container = null!;
    [Bound] private Button _skipButton = null!, _cancelButton = null!;

    /// <summary>From the question on, until the player stays or the tutorial is over.</summary>
    public bool IsPending { get; private set; }

    public void Show()
    {
        IsPending = true;
        Container.SetActive(true);
    }

    public void Hide() => Container.SetActive(false);

    /// <summary>Not on the overlay, whose routines end with the guide.</summary>
    public void OnSkip() => CoroutineProxy.Start(Skip());

    public void OnCancel()
    {
        IsPending = false;
        Hide();
    }

    protected override void Awake()
    {
        _skipButton.Clicked += OnSkip;
        _cancelButton.Clicked += OnCancel;
    }

    private IEnumerator Skip()
    {
        Hide();
        yield return GuideServerNew.SkipGuide();
        IsPending = false;
    }
}
