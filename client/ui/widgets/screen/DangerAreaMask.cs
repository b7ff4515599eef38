namespace Tidewarden.Client;

/// <summary>Gives the image beside it the picture that covers a notch, on a screen that has one.</summary>
public sealed class DangerAreaMask : Component
{
    [Bound] private MaskType _type;
    [Bound] private bool _setNativeSize = true;

    private readonly Listeners _listeners = new();

    public enum MaskType { NormalTop, ApplyUnionTop }

    protected override void Awake()
    {
        SetMaskSprite();
        _listeners.On(EventNames.RefreshSafeArea, SetMaskSprite);
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void SetMaskSprite()
    {
        if (!SafeAreaAdaptiver.HasDangerArea || Global.Assets.dangerAreaMaskSprites is not { Length: > 0 } sprites) return;
        var image = Node.Require<Image>();
        image.Sprite = sprites[Math.Min((int)_type, sprites.Length - 1)];
        if (_setNativeSize) image.SetNativeSize();
    }
}
