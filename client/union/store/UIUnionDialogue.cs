namespace Tidewarden.Client;

/// <summary>What the shopkeeper says.</summary>
public sealed class UIUnionDialogue : Component
{
    private const float ScaleSeconds = 0.3f, PauseSeconds = 0.2f;

    /// <summary>The bubble, with the text "words".</summary>
    [Bound] private Node _trans = null!;

    private Tween? _tween;

    private Text WordsText => field ??= _trans.Require<Text>("words");

    public void SetWords(string words) => WordsText.Value = words;

    public void ShowDialog(string words)
    {
        _tween?.Stop();
        _trans.LocalScale = Vector3.One;
        SetWords(words);
    }

    /// <summary>A routine.</summary>
    public IEnumerator PlayDialogueAni(string words, bool hideTween, bool showTween)
    {
        _tween?.Stop();
        if (hideTween) yield return _tween = _trans.ScaleTo(0, ScaleSeconds).Eased(Ease.OutExpo);
        SetWords(words);
        yield return Wait.Seconds(PauseSeconds);
        if (showTween) yield return _tween = _trans.ScaleTo(1, ScaleSeconds).Eased(Ease.OutBack);
    }
}
