namespace Tidewarden.Client;

/// <summary>A speech box that a feature places ("Guide/GuideDialog"). It ends with a press of the pointer, the overlay's with a release.</summary>
public sealed class GuideDialog : Component
{
    private const float UntimedReadSeconds = 3;

    [Bound] public Node Container = null!, Dialog = null!, NextButton = null!;
    [Bound] public Text DialogText = null!;
    [Bound] public Animator? RoleAnimator;

    public Animator DialogAnimator => Container.Require<Animator>();

    /// <summary>A routine: shows the box, and ends when that has gone again.</summary>
    /// <param name="isNext">A press may cut the time short.</param>
    /// <param name="delay">Seconds for which it stays; with 0, and without <paramref name="isNext"/>, it waits for a press.</param>
    public IEnumerator Show(string audioName, bool isNext, float delay, float audioDelay)
    {
        yield return ShowNoHide(audioName, isNext, delay, audioDelay);
        yield return isNext ? WaitForDialog(delay)
            : delay == 0 ? WaitForClick()
            : WaitFor(delay);
        Hide();
    }

    /// <summary>A routine: shows the box, and ends when the voice has begun. The box stays.</summary>
    public IEnumerator ShowNoHide(string audioName, bool isNext, float delay, float audioDelay)
    {
        Container.SetActive(true);
        Dialog.SetActive(true);
        DialogAnimator.SetTrigger("chuxian");
        yield return Wait.Seconds(audioDelay);
        GuideAudioPlayer.Instance.PlayAudio(audioName);
        RoleAnimator?.SetBool("normal", true);
        RoleAnimator?.SetTrigger("Show");
    }

    public void Hide()
    {
        foreach (Node part in (ReadOnlySpan<Node>)[Container, Dialog, NextButton]) part.SetActive(false);
    }

    public void SetDialogText(string key) => DialogText.Value = Language.GetText(key);

    public void SetParent(Node? parent, bool worldPositionStays) => Node.SetParent(parent, worldPositionStays);

    private IEnumerator WaitFor(float delay)
    {
        NextButton.SetActive(false);
        yield return Wait.Seconds(delay);
    }

    private IEnumerator WaitForClick()
    {
        yield return WaitFor(UntimedReadSeconds);
        yield return WaitForPress(float.MaxValue);
    }

    private IEnumerator WaitForDialog(float delay)
    {
        yield return Wait.Seconds(GuideDialogNew.ReadSeconds);
        yield return WaitForPress(delay - GuideDialogNew.ReadSeconds);
    }

    private IEnumerator WaitForPress(float limit)
    {
        NextButton.SetActive(true);
        for (float waited = Time.Delta; !Input.PointerPressed && !EnterKey.IsPressed && waited < limit; waited += Time.Delta) yield return null;
        NextButton.SetActive(false);
    }
}
