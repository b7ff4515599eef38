namespace Tidewarden.Engine;

/// <summary>
/// The word that an input method was still composing when its field kept it. Some input methods send it after that. Somebody has to receive it
/// then, or they lose the next letter, and no field may get it once more.
/// </summary>
internal sealed class KeptWord
{
    private const double LongestCommit = 0.3;

    private string _word = "";
    private double _listensUntil = double.MaxValue;

    /// <summary>It may still be sent.</summary>
    public bool IsAwaited => _word != "";

    /// <param name="composed">Empty if nothing was being composed.</param>
    public void Keep(string composed)
    {
        if (composed == "") return;
        _word = composed;
        _listensUntil = Clock.Uptime + LongestCommit;
    }

    /// <summary>Whether the text is that word, which comes once.</summary>
    public bool Take(string text)
    {
        if (!IsAwaited || text != _word) return false;
        _word = "";
        return true;
    }

    /// <summary>True once, when the time for it is over.</summary>
    public bool Lapse()
    {
        if (Clock.Uptime <= _listensUntil) return false;
        _word = "";
        _listensUntil = double.MaxValue;
        return true;
    }
}
