namespace Tidewarden.Client;

/// <summary>The spin button's state: pressed, held, playing by itself.</summary>
public sealed class WheelButtonMgr : ComponentSingleton<WheelButtonMgr>
{
    public bool IsAutoPlay { get; internal set; }

    public bool KeepAutoPlay { get; set; }

    /// <summary>Whether another button may act on a click. During auto play the click only ends that.</summary>
    public bool IsCanResponseClickSignal()
    {
        if (!IsAutoPlay) return Wheel.Instance?.IsPlaying != true;
        IsAutoPlay = false;
        return false;
    }
}
