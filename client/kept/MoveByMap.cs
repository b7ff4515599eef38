namespace Tidewarden.Client;

/// <summary>Steps a node along a table of places, and of angles if there is one.</summary>
public sealed class MoveByMap : IEnumerator
{
    private readonly Node? _target;
    private readonly Vector3[] _positionMap, _eulerAnglesMap;
    private readonly bool _isLocal;
    private float _current;

    public MoveByMap(Node? target, Vector3[] positionMap, Vector3[]? eulerAnglesMap, bool isLocal)
    {
        if (target is null) Debug.LogError("Target cannot be null.");
        _target = target;
        _positionMap = positionMap;
        _eulerAnglesMap = eulerAnglesMap ?? [];
        _isLocal = isLocal;
    }

    /// <summary>Entries of the table a step.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>How far along the table the next step is. A routine cannot wait for that: call <see cref="MoveNext"/> once a frame.</summary>
    public object Current => _current;

    public bool MoveNext()
    {
        if (_target.Alive() is not { } target) return false;
        int entry = (int)_current;
        bool moves = _current <= _positionMap.Length - 1, turns = _current <= _eulerAnglesMap.Length - 1;
        if (moves)
        {
            Vector3 place = Vector3.Lerp(_positionMap[entry], _positionMap[(int)MathF.Ceiling(_current)], _current - entry);
            if (_isLocal) target.LocalPosition = place;
            else target.Position = place;
        }

        if (turns && _isLocal) target.LocalEuler = _eulerAnglesMap[entry];
        else if (turns) target.Euler = _eulerAnglesMap[entry];
        _current += Speed;
        return moves || turns;
    }

    public void Reset() => _current = 0;
}
