namespace Tidewarden.Client;

/// <summary>What a routine leaves for the caller that handed it in. A routine that threw or was stopped leaves a failure.</summary>
public sealed class CoroutineResult
{
    public bool result { get; private set; }
    public object? resultObject { get; private set; }

    public void SetResult(bool success, object? value = null)
    {
        result = success;
        resultObject = value;
    }

    public void Reset() => SetResult(false);
}
