namespace Tidewarden.Client;

/// <summary>Keeps its node out of the parts of the screen that a notch or round corners hide. A window on a desktop has none.</summary>
public sealed class SafeAreaAdaptiver : Component
{
    [Bound] private AdapteType _adapteType = AdapteType.Both;

    private readonly Listeners _listeners = new();

    static SafeAreaAdaptiver()
    {
        World.Resetting += () =>
        {
            SafeArea = default;
            HasDangerArea = false;
        };
    }

    public enum AdapteType { Top, Bottom, Both }

    /// <summary>In points of the screen, as <see cref="Initialize"/> last read it.</summary>
    public static Box SafeArea { get; private set; }

    public static bool HasDangerArea { get; private set; }

    public static bool HasBottomInset => SafeArea.Min.Y > 0;

    public static Box GetSafeArea() => Screen.SafeArea;

    public static void Initialize()
    {
        SafeArea = GetSafeArea();
        if (Debug.enabled)
            Debug.Log($"[SafeAreaAdaptiver] Initialize: currentResolution = {Screen.Size}, safeArea = {SafeArea}");
        HasDangerArea = SafeArea.Size != Screen.Size;
        if (!HasDangerArea) return;
        CoroutineProxy.StartWithoutStop(Global.Assets.LoadDangerAreaMaskAssets());
        EventCenter.Invoke(EventNames.RefreshSafeArea);
    }

    protected override void Awake()
    {
        if (!HasDangerArea) Initialize();
        if (HasDangerArea) Apply(GetSafeArea());
        _listeners.On(EventNames.RefreshSafeArea, () => Apply(SafeArea));
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void Apply(Box area)
    {
        if (_adapteType != AdapteType.Bottom) Rect.AnchorMax = area.Max / Screen.Size;
        if (_adapteType != AdapteType.Top) Rect.AnchorMin = area.Min / Screen.Size;
        Debug.Log($"[SafeAreaAdaptiver] New safe area applied to {Node.Name}: x={area.Min.X}, y={area.Min.Y}, w={area.Width}, h={area.Height} " +
            $"on full extents w={Screen.Size.X}, h={Screen.Size.Y}");
    }
}
