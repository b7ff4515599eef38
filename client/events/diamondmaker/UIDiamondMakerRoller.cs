namespace Tidewarden.Client;

/// <summary>The row of drums. They stop from the units on, each on its digit of the result.</summary>
public sealed class UIDiamondMakerRoller : Component
{
    private const float MinRollTime = 4, DigitSeconds = 0.2f, EndSeconds = 0.4f;

    /// <summary>From left to right.</summary>
    [Bound] private UIDiamondMakerNum[] _num = [];

    private bool _inputAble = true;
    private float _rollTime;

    public void Clean()
    {
        foreach (UIDiamondMakerNum drum in _num) drum.Init();
    }

    public void Roll()
    {
        foreach (UIDiamondMakerNum drum in _num) drum.Roll();
        _inputAble = false;
        _rollTime = Time.Now;
        GameStateUtils.DisableInputUntil(() => _inputAble || IsDestroyed);
    }

    public void Stop()
    {
        foreach (UIDiamondMakerNum drum in _num) drum.Stop(0);
        _inputAble = true;
    }

    /// <summary>A routine. A roll takes its time, however soon the server answers.</summary>
    public IEnumerator Stop(int result, Action callback)
    {
        yield return Wait.Seconds(Math.Max(0, MinRollTime - (Time.Now - _rollTime)));
        foreach (UIDiamondMakerNum drum in _num.Reverse())
        {
            drum.Stop(result % 10);
            result /= 10;
            yield return Wait.Seconds(DigitSeconds);
        }

        yield return Wait.Seconds(EndSeconds);
        callback();
        _inputAble = true;
    }
}
