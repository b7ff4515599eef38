namespace Tidewarden.Client;

public static class GameObjectUtils
{
    public static T EnsureComponent<T>(this Node node) where T : Component, new() => node.GetOrAdd<T>();

    /// <summary>The mean of the middles of the active meshes on and below the node, in the world; zero when there is none.</summary>
    public static Vector3 GetCenter(Node node)
    {
        Vector3 sum = default;
        int count = 0;
        foreach (MeshRenderer renderer in node.AllActiveBelow<MeshRenderer>())
        {
            if (renderer.Mesh is not { Vertices.IsEmpty: false } mesh) continue;
            Vector3 min = new(float.MaxValue), max = new(float.MinValue);
            foreach (Vertex vertex in mesh.Vertices)
                (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
            sum += renderer.Node.ToWorld((min + max) / 2);
            count++;
        }
        return count == 0 ? default : sum / count;
    }

    /// <summary>Takes the target's local placement as relative to <paramref name="localSpace"/> and puts it there in the world.</summary>
    public static void AsLocalToWorld(Node target, Node localSpace) =>
        Place(target, localSpace.ToWorld(target.LocalPosition), localSpace.Rotation, localSpace.LocalScale);

    /// <summary>The same for a space that is no node.</summary>
    public static void AsLocalToWorld(Node target, Vector3 position, Vector3 eulerAngles, Vector3 scale)
    {
        Quaternion rotation = Maths.Euler(eulerAngles);
        Place(target, position + Vector3.Transform(target.LocalPosition * scale, rotation), rotation, scale);
    }

    public static void DebugGetLocalSpace(Node target, Node localSpace) => AsLocalToWorld(target, localSpace);

    private static void Place(Node target, Vector3 position, Quaternion turn, Vector3 spaceScale)
    {
        target.Position = position;
        target.Rotation = turn * target.Rotation;
        target.LocalScale = target.WorldScale / spaceScale;
    }
}
