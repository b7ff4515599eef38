namespace Tidewarden.Client;

/// <summary>Shows the player's diamonds in the corner of a window.</summary>
public sealed class UITopRightDiamondMode : Component
{
    [Bound] private Text _diamondText = null!;

    private readonly Listeners _listeners = new();

    protected override void OnEnable()
    {
        Refresh();
        _listeners.On(PropertyUtils.DiamondChangeEventName, Refresh);
    }

    protected override void OnDisable() => _listeners.Clear();

    private void Refresh() => _diamondText.Value = Global.userData.Diamond.ValueText;
}
