namespace Tidewarden.Client;

/// <summary>How a head and the plate with its name come and go over an island.</summary>
internal static class NameTagMotion
{
    private const float Seconds = 0.2f;

    public static void Open(Node head, Node plate)
    {
        Tween.StopAll(head);
        Tween.StopAll(plate);
        head.LocalScale = new Vector3(0.5f, 0.8f, 1);
        head.ScaleTo(1, Seconds).Eased(Ease.OutBack);
        plate.LocalScale = new Vector3(0, 1, 1);
        plate.ScaleXTo(1, Seconds).Eased(Ease.OutBack).Delayed(0.1f);
    }

    public static Tween Close(Node head, Node plate)
    {
        plate.ScaleXTo(0, Seconds);
        return head.ScaleTo(0, Seconds).Delayed(0.15f);
    }
}
