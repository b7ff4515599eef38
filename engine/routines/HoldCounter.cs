namespace Tidewarden.Engine;

/// <summary>Counts the holds on one thing, such as input being off.</summary>
/// <param name="changed">Told true when the first hold is taken and false when the last is let go.</param>
public sealed class HoldCounter(Action<bool>? changed = null)
{
    private readonly List<Hold> _holds = [];

    public int Count => _holds.Count;

    public bool IsHeld => _holds.Count > 0;

    public Hold Take()
    {
        var hold = new Hold(Release);
        _holds.Add(hold);
        if (_holds.Count == 1) changed?.Invoke(true);
        return hold;
    }

    private void Release(Hold hold)
    {
        _holds.Remove(hold);
        if (_holds.Count == 0) changed?.Invoke(false);
    }
}
