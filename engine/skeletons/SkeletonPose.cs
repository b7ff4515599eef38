namespace Tidewarden.Engine;

/// <summary>The present values of one skeleton, and what follows from them: the bones' places and the order of the slots.</summary>
internal sealed class SkeletonPose
{
    private readonly SkeletonData _data;
    private readonly Vector4[] _rest;
    private readonly Matrix3x2[] _bones;
    private readonly int[] _order;

    public SkeletonPose(SkeletonData data)
    {
        _data = data;
        _rest = new Vector4[data.ValueCount];
        _bones = new Matrix3x2[data.Bones.Count];
        _order = new int[data.Slots.Count];
        for (int bone = 0; bone < _bones.Length; bone++) _rest[data.ValueIndex(bone, PoseValue.Scale)] = Vector4.One;
        for (int slot = 0; slot < _order.Length; slot++)
        {
            _rest[data.ValueIndex(slot, PoseValue.Color)] = data.Slots[slot].Color;
            _rest[data.ValueIndex(slot, PoseValue.Alpha)] = Vector4.One;
            _rest[data.ValueIndex(slot, PoseValue.Picture)] = new Vector4(data.Slots[slot].Picture);
        }

        Values = [.. _rest];
        Resolve();
    }

    public Vector4[] Values { get; }

    /// <summary>The slots from the back to the front.</summary>
    public ReadOnlySpan<int> Order => _order;

    /// <summary>From a bone's space to the skeleton's.</summary>
    public Matrix3x2 Bone(int bone) => _bones[bone];

    public int Picture(int slot) => (int)Value(slot, PoseValue.Picture).X;

    public Vector4 Tint(int slot) => Value(slot, PoseValue.Color) * new Vector4(1, 1, 1, Value(slot, PoseValue.Alpha).X);

    public void Rest() => _rest.CopyTo(Values, 0);

    /// <summary>Pictures and orders cannot be mixed: the new animation has them at once.</summary>
    public bool IsStepped(int index) => index >= _data.ValueIndex(0, PoseValue.Color) && (index - _data.ValueIndex(0, PoseValue.Color)) % 4 >= 2;

    public void Resolve()
    {
        for (int i = 0; i < _bones.Length; i++)
        {
            (_, int parent, Placement2D rest) = _data.Bones[i];
            Matrix3x2 local = new Placement2D(
                rest.At + Value(i, PoseValue.Shift).AsVector2(),
                rest.Angle + Value(i, PoseValue.Angle).X,
                rest.Scale * Value(i, PoseValue.Scale).AsVector2()).Matrix;
            _bones[i] = parent < 0 ? local : local * _bones[parent];
        }

        for (int slot = 0; slot < _order.Length; slot++)
        {
            int place = slot;
            for (; place > 0 && Depth(_order[place - 1]) > Depth(slot); place--) _order[place] = _order[place - 1];
            _order[place] = slot;
        }
    }

    private Vector4 Value(int boneOrSlot, PoseValue value) => Values[_data.ValueIndex(boneOrSlot, value)];

    /// <summary>A little more than the keyed steps, so that a slot moved by one passes its neighbour and does not tie with it.</summary>
    private float Depth(int slot) => slot + Value(slot, PoseValue.Order).X * 1.001f;
}
