namespace Tidewarden.Client;

/// <summary>A snowball that another player has thrown: it comes in from the side in an arc.</summary>
internal static class FriendSnowball
{
    private const float Seconds = 1, TrailSeconds = 0.4f, EndScale = 0.5f;
    private const float Outside = 120, StartBelow = 300, ArcAbove = 400;

    /// <param name="template">With a child "Trailer".</param>
    /// <param name="target">In the space of the parent, whose middle is that of the view.</param>
    public static void Throw(Template template, Node parent, Vector2 target, bool isFromLeft, Action onArrive)
    {
        Node ball = template.Instantiate(parent);
        Node trailer = ball.Find("Trailer")!;
        trailer.LocalScale = new Vector3(1, 0.2f, 1);
        Tween.Sequence()
            .Append(trailer.ScaleYTo(1, TrailSeconds).Eased(Ease.InSine))
            .Append(trailer.ScaleYTo(0.1f, TrailSeconds).Eased(Ease.InSine))
            .For(ball);

        float side = parent.Rect!.Width / 2 + Outside;
        var start = new Vector2(isFromLeft ? -side : side, target.Y - StartBelow);
        var control = new Vector2((start.X + target.X) / 2, target.Y + ArcAbove);
        ball.Rect!.AnchoredPosition = start;
        ball.LocalEuler = new Vector3(0, 0, float.RadiansToDegrees(MathF.Atan2(start.X - target.X, target.Y - start.Y)));
        ball.ScaleTo(EndScale, Seconds).Eased(Ease.InSine);
        Tween.To(0, 1, Seconds, Place).Eased(Ease.InSine).For(ball).OnComplete(Arrive);

        void Place(float way) =>
            ball.Rect.AnchoredPosition = Bezier.GetPoint(start.WithZ(), control.WithZ(), target.WithZ(), way).XY();

        void Arrive()
        {
            ball.Destroy();
            onArrive();
        }
    }
}
