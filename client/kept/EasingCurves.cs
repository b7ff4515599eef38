namespace Tidewarden.Client;

public static class EasingCurves
{
    /// <param name="value">Outside 0 to 1 it gives the nearer end.</param>
    public static float linear(float start, float end, float value) => Maths.LerpClamped(start, end, value);
}
