namespace Tidewarden.Client;

/// <summary>
/// The light that runs round the plates: it gathers speed, goes round until the server has answered, and slows down so that it stops on
/// the plate that was won. After several draws it leaves every plate lit behind it instead.
/// </summary>
/// <param name="light">Switches one plate's light.</param>
public sealed class RazurLotteryFocus(int count, int start, Action<int, bool> light)
{
    private const string StepSound = "olTimeItem.mp3", BlinkSound = "RazurLotteryMultiPlay.mp3";
    private const float FirstGap = 0.4f, LeastSpeedUpGap = 0.04f, CruiseSeconds = 2.5f;
    private const int StepsAhead = 6;
    private const float Slowing = 1.17f, StopGap = 0.3f, MostGap = 1;
    private const int WrinkTimes = 3;
    private const float BlinkSeconds = 0.16f;

    /// <summary>The plate that is lit.</summary>
    public int Index { get; private set; } = start;

    /// <summary>The plate that was won; the first until the server has said.</summary>
    public int Target { get; set; }

    public bool IsAnswered { get; set; }

    /// <summary>A routine.</summary>
    /// <param name="blinks">Called before all plates begin to blink.</param>
    public IEnumerator Run(bool isMultiple, Action blinks)
    {
        light(Index, true);
        float begun = Time.Now, gap = FirstGap;
        do
        {
            yield return Step(gap);
            gap /= 2;
        }
        while (gap > LeastSpeedUpGap);

        do yield return Step(gap);
        while (!Time.Reached(begun + CruiseSeconds) || Index != (Target + StepsAhead) % count);
        yield return Step(gap);
        while (!IsAnswered) yield return Step(gap);

        if (isMultiple)
        {
            yield return LightAll(gap, blinks);
            yield break;
        }

        while (Index != Target || gap < StopGap)
        {
            yield return Step(gap);
            gap = Math.Min(gap * Slowing, MostGap);
        }
    }

    /// <summary>Moves <see cref="Index"/> to the plate that was won: after several draws the light has stopped elsewhere.</summary>
    public void Settle() => Index = Target;

    private Wait Step(float gap)
    {
        light(Index, false);
        Advance();
        return Wait.Seconds(gap);
    }

    private void Advance()
    {
        AudioPlayer.Play(StepSound);
        Index = (Index + 1) % count;
        light(Index, true);
    }

    private IEnumerator LightAll(float gap, Action blinks)
    {
        int from = Index;
        do
        {
            yield return Wait.Seconds(gap);
            Advance();
        }
        while (Index != from);

        blinks();
        SetMultipleAni(true);
        for (int i = 0; i < WrinkTimes; i++)
        {
            yield return Wait.Seconds(BlinkSeconds);
            SetMultipleAni(false);
            yield return Wait.Seconds(BlinkSeconds);
            SetMultipleAni(true);
            AudioPlayer.Play(BlinkSound);
        }

        yield return Wait.Seconds(BlinkSeconds);
    }

    private void SetMultipleAni(bool isLit)
    {
        for (int i = 0; i < count; i++) light(i, isLit);
    }
}
