namespace Tidewarden.Client;

/// <summary>Shows which sector has won: it flashes, its icon jumps, and the lamps blink.</summary>
internal sealed class WinningSector
{
    private const int Flashes = 3;

    [Bound] private WheelRotate _wheel = null!;
    [Bound] private WheelDynamicTexts _sectors = null!;
    [Bound] private WheelLamps _lamps = null!;

    /// <summary>Lies on the turning face, so that it stays with its sector when the next spin follows at once.</summary>
    [Bound] private Node _light = null!;

    public void Flash(int index)
    {
        _light.LocalEuler = new Vector3(0, 0, index * _wheel.PerAngle);
        _light.Restart();
        _lamps.Blink(Flashes);
        if (_sectors.iconsSetter.ElementAtOrDefault(index)?.Node is not { } icon) return;
        Tween.CompleteAll(icon);
        Vector3 rest = icon.LocalScale;
        Tween.To(0, 1, 0.5f, t => icon.LocalScale = rest * (1 + 0.9f * (1 - t) * float.SinPi(t))).For(icon);
    }
}
