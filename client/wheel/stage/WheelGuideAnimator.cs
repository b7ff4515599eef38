namespace Tidewarden.Client;

/// <summary>The wheel's entrance, when a guide presents it.</summary>
public sealed class WheelGuideAnimator : Component
{
    public void Stop()
    {
    }

    public IEnumerator PlayShowEffect(float timeScale)
    {
        yield break;
    }
}
