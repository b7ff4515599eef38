namespace Tidewarden.Engine;

public static class Easing
{
    private const float Overshoot = 1.70158f; // swings ten percent past the goal
    private const float ElasticPeriod = 0.3f;

    /// <summary>The share of the way after the share <paramref name="t"/> of the time: exactly 0 and 1 at the ends.</summary>
    public static float At(this Ease ease, float t) => ease switch
    {
        _ when t <= 0 => 0,
        _ when t >= 1 => 1,
        Ease.Linear => t,
        Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
        Ease.InQuad => t * t,
        Ease.InCubic => t * t * t,
        Ease.InQuart => t * t * t * t,
        Ease.InExpo => MathF.Pow(2, 10 * (t - 1)),
        Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
        Ease.InBack => t * t * ((Overshoot + 1) * t - Overshoot),
        Ease.InElastic => MathF.Pow(2, 10 * (t - 1)) * MathF.Cos((1 - t) * MathF.Tau / ElasticPeriod),
        Ease.InBounce => 1 - Bounce(1 - t),

        // Each family is listed as in, out, in-out, and the last two are mirror images of the first.
        Ease.OutSine or Ease.OutQuad or Ease.OutCubic or Ease.OutQuart or Ease.OutExpo or Ease.OutCirc
            or Ease.OutBack or Ease.OutElastic or Ease.OutBounce => 1 - (ease - 1).At(1 - t),
        Ease.InOutSine or Ease.InOutQuad or Ease.InOutCubic or Ease.InOutQuart or Ease.InOutExpo or Ease.InOutCirc
            or Ease.InOutBack or Ease.InOutElastic or Ease.InOutBounce =>
            t < 0.5f ? (ease - 2).At(2 * t) / 2 : 1 - (ease - 2).At(2 - 2 * t) / 2,

        Ease.Flash => Sweeps(t),
        Ease.InFlash => Ease.InQuad.At(Sweeps(t)),
        Ease.OutFlash => Ease.OutQuad.At(Sweeps(t)),
        Ease.InOutFlash => Ease.InOutQuad.At(Sweeps(t)),
        Ease.Step => 0,
        _ => throw new ArgumentOutOfRangeException(nameof(ease)),
    };

    /// <summary>Reads <c>in-out-sine</c> as well as <c>InOutSine</c>.</summary>
    public static bool TryParse(string name, out Ease ease)
    {
        ease = default;
        return name.Length > 0 && name.All(c => char.IsLetter(c) || c == '-')
            && Enum.TryParse(name.Replace("-", ""), ignoreCase: true, out ease);
    }

    private static float Sweeps(float t) => 1 - MathF.Abs(t * 3 % 2 - 1);

    /// <summary>A fall and three hops, each half as long as the one before and so a quarter as high.</summary>
    private static float Bounce(float t)
    {
        float x = t * 2.75f;
        (float middle, float halfWidth) = x switch
        {
            < 1 => (0f, 1f),
            < 2 => (1.5f, 0.5f),
            < 2.5f => (2.25f, 0.25f),
            _ => (2.625f, 0.125f),
        };
        return 1 - halfWidth * halfWidth + (x - middle) * (x - middle);
    }
}
