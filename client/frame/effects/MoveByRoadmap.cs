namespace Tidewarden.Client;

/// <summary>A routine that puts a node on one point after the other, a point a frame.</summary>
public sealed class MoveByRoadmap : IEnumerator
{
    private readonly Node? _target;
    private readonly Vector3[] _roadmap;
    private readonly bool _isLocal;

    public MoveByRoadmap(Node? target, Vector3[]? roadmap, bool isLocal)
    {
        if (target is null || roadmap is null) Debug.LogError("Invalid Arguments.");
        _target = target;
        _roadmap = roadmap ?? [];
        _isLocal = isLocal;
    }

    /// <summary>The index of the next point.</summary>
    public int Current { get; private set; }

    // To a routine, a number is nothing that it could wait for.
    object? IEnumerator.Current => null;

    public bool MoveNext()
    {
        if (Current >= _roadmap.Length || _target.Alive() is not { } target) return false;
        if (_isLocal) target.LocalPosition = _roadmap[Current++];
        else target.Position = _roadmap[Current++];
        return true;
    }

    public void Reset() => Current = 0;
}
