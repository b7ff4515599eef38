namespace Tidewarden.Client;

/// <summary>The overlay's layer of words: a dialog, an introduction, or a card about one of the wheel's sectors.</summary>
public sealed class GuideTexts : Component
{
    public const float duration = 0.5f;

    private const float Gap = 12;

    [Bound] private Node shield = null!, steal = null!, attack = null!;

    /// <summary>Holds the dialog, and moves it away from the mask's hole.</summary>
    [Bound] private Rect dialogRect = null!;
    [Bound] private GuideDialogNew _dialog = null!;
    [Bound] private GuideIntroduceDialog _introduceDialog = null!;

    private Routine? _dialogCoroutine;
    private Node? _currentObj;
    private float _dialogRestY;

    public bool IsShown => _currentObj is not null;

    public void ShowDialogSyn(DialogConfigItem item)
    {
        _dialogCoroutine?.Stop();
        _dialogCoroutine = Run(ShowDialog(item));
    }

    public IEnumerator ShowDialog(DialogConfigItem item)
    {
        Present(_dialog.Node);
        yield return _dialog.Show(item);
        Hide();
    }

    public IEnumerator ShowIntroduceDialog(IntroduceDialogCofigItem item)
    {
        Present(_introduceDialog.Node);
        yield return _introduceDialog.Show(item);
        HideIntroduceDialog();
    }

    public IEnumerator ShowSteal(float delay) => ShowCard(steal, delay);

    public IEnumerator ShowAttack(float delay) => ShowCard(attack, delay);

    public IEnumerator ShowShield(float delay) => ShowCard(shield, delay);

    public void Hide()
    {
        HideCurrent();
        _dialog.Hide();
    }

    public void HideIntroduceDialog()
    {
        HideCurrent();
        _introduceDialog.Hide();
    }

    public void PlayAudio(string name) => GuideAudioPlayer.Instance.PlayAudio(name);

    /// <param name="hole">On the screen; empty for none.</param>
    internal void KeepClearOf(Box hole)
    {
        float y = _dialogRestY, height = dialogRect.Height, screen = Rect.Height;
        if (!hole.IsEmpty && hole.Top > y && hole.Bottom < y + height)
            y = hole.Bottom >= screen - hole.Top ? hole.Bottom - Gap - height : hole.Top + Gap;
        dialogRect.AnchoredPosition = new Vector2(0, Math.Max(0, Math.Min(y, screen - height)));
    }

    protected override void Awake() => _dialogRestY = dialogRect.AnchoredPosition.Y;

    private IEnumerator ShowCard(Node card, float delay)
    {
        Present(card);
        yield return Wait.Seconds(delay);
        Hide();
    }

    private void Present(Node shown)
    {
        _currentObj = shown;
        shown.SetActive(true);
    }

    private void HideCurrent()
    {
        StopRoutines();
        _currentObj?.SetActive(false);
        _currentObj = null;
        _dialogCoroutine = null;
    }
}
