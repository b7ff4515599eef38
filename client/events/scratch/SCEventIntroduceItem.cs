namespace Tidewarden.Client;

/// <summary>One result of the wheel, and the tickets that it brings.</summary>
public sealed class SCEventIntroduceItem : Component
{
    private const float IconScale = 0.6f;

    [Bound] private Image _icon = null!;
    [Bound] private Text _eventName = null!;
    [Bound] private Text _num = null!;

    public void SetItem(string eventType, int num)
    {
        _icon.Sprite = Wheel.Instance!.GetItemIconSprite(eventType, out Vector3 scale);
        _icon.Node.LocalScale = scale * IconScale;
        _icon.SetNativeSize();
        _eventName.Value = WheelMgr.GetSectorName(eventType, "ScratchCard.Event." + eventType);
        _num.Value = $"x {num}";
    }
}
