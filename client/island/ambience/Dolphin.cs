namespace Tidewarden.Client;

/// <summary>Swims straight on under the surface and leaps at even intervals, until it is past its goal.</summary>
public sealed class Dolphin : Component
{
    private const string JUMP = "jump";

    [Bound] private Animator _anim = null!;
    [Bound] private float triggerGap = 3;
    [Bound] private float speed = 7;

    private ObjectPool? _pool;
    private Node? _splash;
    private float _triggerTimer, _recycleTimer;

    public void Init(ObjectPool pool)
    {
        _pool = pool;
        _splash ??= Global.Assets.Splash?.Instantiate(Node.Parent, active: false);
    }

    public void Swim(Vector3 start, Vector3 end)
    {
        Node.Position = start;
        Node.Euler = new Vector3(0, float.RadiansToDegrees(MathF.Atan2(end.X - start.X, end.Z - start.Z)), 0);
        _recycleTimer = Vector3.Distance(start, end) / speed;
        _triggerTimer = triggerGap;
        Node.SetActive(true);
        _anim.SetTrigger(JUMP);
    }

    /// <summary>Called by the clip of the leap.</summary>
    public void Splash()
    {
        _splash?.Position = Node.Position with { Y = Global.seaPlaneY };
        _splash?.Restart();
    }

    protected override void Awake() => _triggerTimer = triggerGap;

    protected override void Update()
    {
        Node.Position += Node.Forward * (speed * Time.Delta);
        _recycleTimer -= Time.Delta;
        _triggerTimer -= Time.Delta;
        if (_triggerTimer > 0) return;
        _triggerTimer = triggerGap;
        if (_recycleTimer > 0)
        {
            _anim.SetTrigger(JUMP);
            return;
        }

        _pool?.Recycle(Node);
        _splash?.SetActive(false);
    }
}
