namespace Tidewarden.Client;

/// <summary>Switches its node off some seconds after it was switched on.</summary>
public sealed class AutoDeactive : Component
{
    /// <summary>Also when something above it is switched off, so that it does not come back with that.</summary>
    [Bound] public bool hideOnDisable;
    [Bound] public float deactiveDelay = 5;

    private double _deactiveTime;

    protected override void OnEnable() => _deactiveTime = Time.ExactNow + deactiveDelay;

    protected override void Update()
    {
        if (Time.ExactNow > _deactiveTime) Node.SetActive(false);
    }

    protected override void OnDisable()
    {
        if (hideOnDisable) Node.SetActive(false);
    }
}

/// <summary>Puts its node back where it was made whenever it is switched off.</summary>
public sealed class AutoResetPosition : Component
{
    private Vector3 _startPos;

    protected override void Awake() => _startPos = Node.Position;

    protected override void OnDisable() => Node.Position = _startPos;
}

/// <summary>Keeps its node on the layer on which it was made, whatever is done to the branch.</summary>
public sealed class KeepLayer : Component
{
    private int _layer;

    protected override void Awake() => _layer = Node.Layer;

    protected override void LateUpdate() => Node.Layer = _layer;
}

/// <summary>Nodes that a template hands to whoever asks.</summary>
public sealed class ObjectData : Component
{
    [Bound] public List<Node> data = [];
}

/// <summary>Only marks its node.</summary>
public sealed class GravityController : Component;
