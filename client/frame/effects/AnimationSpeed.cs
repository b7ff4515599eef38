namespace Tidewarden.Client;

/// <summary>Sets the speed of all clips at and below its node, and then goes.</summary>
public sealed class AnimationSpeed : Component
{
    [Bound] public float speed = 1;

    protected override void Start()
    {
        if (speed != 1)
        {
            foreach (ClipPlayer player in Node.AllActiveBelow<ClipPlayer>()) player.Speed = speed;
        }
        Destroy();
    }
}
