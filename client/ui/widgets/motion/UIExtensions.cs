namespace Tidewarden.Client;

/// <summary>Motions of widgets. A tween returns its widget.</summary>
public static class UIExtensions
{
    private const float GlideSeconds = 0.2f;

    /// <summary>A routine that shows the rows which were just added to a list's end.</summary>
    public static IEnumerator GlideToFoot(this ScrollView scroll)
    {
        PointerDispatch.NoteShown(scroll.Node, needsLook: true); // other rows come to where a hand may be heading

        // The list has to lay its rows out first.
        yield return null;
        yield return Wait.EndOfFrame;
        float from = scroll.VerticalPosition;
        for (float left = GlideSeconds; left > 0; left -= Time.Delta)
        {
            scroll.VerticalPosition = from * left / GlideSeconds;
            yield return null;
        }

        scroll.VerticalPosition = 0;
    }

    public static ScrollView ScrollTo(
        this ScrollView scroll, float endValue, float duration, bool isVertical = true, Action? callback = null, Curve? curve = null)
    {
        Tween tween = isVertical
            ? Tween.To(() => scroll.VerticalPosition, value => scroll.VerticalPosition = value, endValue, duration)
            : Tween.To(() => scroll.HorizontalPosition, value => scroll.HorizontalPosition = value, endValue, duration);
        tween.Eased(curve).For(scroll).OnComplete(callback);
        return scroll;
    }

    public static Image ProgressTo(this Image progress, float endValue, float duration, Action? callback = null)
    {
        progress.FillTo(endValue, duration).OnComplete(callback);
        return progress;
    }

    /// <summary>Counts on from the number that the text shows, or from 0.</summary>
    public static Text NumberProgressTo(this Text text, long end, float duration, Action? callback = null)
    {
        Tween.Count(long.TryParse(text.Value, out long start) ? start : 0, end, duration, number =>
        {
            Span<char> digits = stackalloc char[20];
            number.TryFormat(digits, out int length);
            text.SetValue(digits[..length]);
        }).For(text).OnComplete(callback);
        return text;
    }
}
