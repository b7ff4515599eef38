namespace Tidewarden.Client;

/// <summary>Only hints, and blocks nothing. It stays after its steps, until it has to pause or another guide wants the screen.</summary>
public abstract class OptionalGuideBase(GuideID type) : GuideBase(type, GuidePropertyType.Optional)
{
    protected internal override void Update()
    {
        if (IsStarted && !IsCompleted && IsPause()) ExitOnce();
    }

    protected override void Init() => IsCompleted = false;

    /// <summary>Asked in every frame; true ends the guide.</summary>
    protected virtual bool IsPause() => false;

    /// <summary>Shows the swiping hand, and waits for nothing.</summary>
    protected static void ShowSwipe(bool isLeft, string audioName)
    {
        PlayAudio(audioName);
        UIGuide.Instance?.ShowSwipe(isLeft, 0);
    }
}
