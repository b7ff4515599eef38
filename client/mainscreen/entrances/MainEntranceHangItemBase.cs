namespace Tidewarden.Client;

/// <summary>The argument of <see cref="EventNames.AttachMainEntranceHangItem"/>. It is lost on an entrance that is not there yet.</summary>
public sealed record MainEntranceHangItemInfo(string EntranceActivityName, Node HangItemGO);

/// <summary>A small widget that a feature hangs beside an entrance.</summary>
public class MainEntranceHangItemBase : Component
{
    protected MainEntranceItem? _attachEntranceItem;

    public void SetupEntranceItem(MainEntranceItem item) => _attachEntranceItem = item;

    /// <summary>The entrance's attaching point has just popped out.</summary>
    public virtual void OnAttachingPointActive() { }

    protected virtual void OnAwake() { }

    protected virtual void OnStart() { }

    protected virtual void OnItemEnable() { }

    protected virtual void OnItemDisable() { }

    protected virtual void OnItemDestroy() { }

    protected sealed override void Awake() => OnAwake();

    protected sealed override void Start() => OnStart();

    protected sealed override void OnEnable() => OnItemEnable();

    protected sealed override void OnDisable() => OnItemDisable();

    protected sealed override void OnDestroy() => OnItemDestroy();
}
