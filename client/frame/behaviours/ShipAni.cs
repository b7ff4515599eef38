namespace Tidewarden.Client;

/// <summary>Sails the ship below its node round the node, from one angle to another and paler as it goes, again and again.</summary>
public sealed class ShipAni : Component
{
    private const int FramesAMove = 3, FramesAFade = 100;

    /// <summary>Degrees.</summary>
    [Bound] public Vector3 start, dest;
    [Bound] public int totalFrame = 1000;

    private int _frame;
    private Material? _mat;

    /// <summary>Takes the whole ship away, not only its motion.</summary>
    public new void Destroy() => Node.Destroy();

    protected override void Awake() => _mat = Node.GetBelow<MeshRenderer>()?.Material;

    protected override void Update()
    {
        _frame++;
        if (_frame % FramesAMove == 0) SetPercent((float)_frame / totalFrame);
        if (_frame > totalFrame) _frame = 0;
    }

    private void SetPercent(float percent)
    {
        Node.LocalEuler = Vector3.Lerp(start, dest, Maths.Clamp01(percent));
        if (_frame % FramesAFade == 0) _mat?.SetFloat(Material.Alpha, 1 - percent / 2);
    }
}
