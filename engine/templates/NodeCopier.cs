namespace Tidewarden.Engine;

/// <summary>Copies a living branch.</summary>
internal sealed class NodeCopier
{
    private readonly Dictionary<object, object> _twins = new(ReferenceEqualityComparer.Instance);

    public static Node Copy(Node original, Node? parent, bool keepWorldPlace)
    {
        var copier = new NodeCopier();
        // Switched off until it is whole, so that no Awake sees half of it.
        Node copy = copier.CopyNodes(original, null, active: false);
        foreach ((object from, object to) in copier._twins)
            if (from is Component) copier.CopyMembers(from, to);

        copy.SetParent(parent);
        if (keepWorldPlace)
        {
            copy.Rect?.Size = original.Rect!.Size;
            copy.SetWorldPlace(original.Position, original.Rotation, original.WorldScale);
        }

        copy.SetActive(original.Active);
        return copy;
    }

    private Node CopyNodes(Node original, Node? parent, bool active)
    {
        var copy = new Node(original.Name, parent, active)
        {
            Layer = original.Layer,
            Tag = original.Tag,
            LocalPosition = original.LocalPosition,
            LocalRotation = original.LocalRotation,
            LocalScale = original.LocalScale,
        };
        _twins[original] = copy;
        if (original.Rect is { } rect)
        {
            copy.EnsureRect().CopyFrom(rect);
            _twins[rect] = copy.EnsureRect();
        }

        foreach (Component component in original.ComponentArray) _twins[component] = copy.Add(component.GetType());
        foreach (Node child in original.ChildList) CopyNodes(child, copy, child.Active);
        return copy;
    }

    private object CopyMembers(object from, object to)
    {
        foreach (BoundMember member in BoundMember.Of(from.GetType())) member.Set(to, Twin(member.Get(from)));
        return to;
    }

    private object? Twin(object? value)
    {
        if (value is null or string) return value;
        if (_twins.TryGetValue(value, out object? twin)) return twin;
        Type type = value.GetType();
        if (value is IList list && BoundMember.ItemType(type) is not null)
            return BoundMember.MakeList(type, list.Count, i => Twin(list[i]));
        return BoundMember.IsRecord(type) ? CopyMembers(value, Activator.CreateInstance(type, nonPublic: true)!) : value;
    }
}
