namespace Tidewarden.Engine;

/// <summary>Tweens of how something is shown. Their target is the component.</summary>
public static class ColorTweens
{
    public static Tween FadeTo(this CanvasGroup group, float to, float seconds) =>
        Tween.To(() => group.Alpha, alpha => group.Alpha = alpha, to, seconds).For(group);

    public static Tween FadeTo(this Graphic graphic, float to, float seconds) =>
        Tween.To(() => graphic.Alpha, alpha => graphic.Alpha = alpha, to, seconds).For(graphic);

    public static Tween FadeTo(this Drawing drawing, float to, float seconds) =>
        Tween.To(() => drawing.Alpha, alpha => drawing.Alpha = alpha, to, seconds).For(drawing);

    public static Tween FadeTo(this SpriteRenderer sprite, float to, float seconds) =>
        Tween.To(() => sprite.Color.A, alpha => sprite.Color = sprite.Color.WithAlpha(alpha), to, seconds).For(sprite);

    public static Tween ColorTo(this Graphic graphic, Color to, float seconds) =>
        Tween.To(() => graphic.Color, color => graphic.Color = color, to, seconds).For(graphic);

    public static Tween FillTo(this Image image, float to, float seconds) =>
        Tween.To(() => image.Fill, fill => image.Fill = fill, to, seconds).For(image);
}
