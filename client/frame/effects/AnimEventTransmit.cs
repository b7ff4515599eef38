namespace Tidewarden.Client;

/// <summary>Hands the clip event <c>AnimInvoke</c> of its node on to whoever listens.</summary>
public sealed class AnimEventTransmit : Component
{
    public Action? callBack { get; set; }

    public Action<string>? callBackString { get; set; }

    public void AnimInvoke(string text)
    {
        callBack?.Invoke();
        callBackString?.Invoke(text);
    }
}
