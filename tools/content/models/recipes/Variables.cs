namespace Tidewarden.Content;

/// <summary>The named values of a running recipe. What a block sets is forgotten when the block ends.</summary>
internal sealed class Variables
{
    private readonly Dictionary<string, Vector3> _values = [];
    private readonly Stack<(string Name, Vector3? Before)> _changes = [];

    /// <summary>A point in time to <see cref="Restore"/>.</summary>
    public int Mark => _changes.Count;

    public Vector3 this[string name]
    {
        get => _values.TryGetValue(name, out Vector3 value) ? value : throw new FormatException($"nothing is named '{name}'");
        set
        {
            _changes.Push((name, _values.TryGetValue(name, out Vector3 before) ? before : null));
            _values[name] = value;
        }
    }

    public bool Has(string name) => _values.ContainsKey(name);

    public void Restore(int mark)
    {
        while (_changes.Count > mark)
        {
            (string name, Vector3? before) = _changes.Pop();
            if (before is { } value) _values[name] = value;
            else _values.Remove(name);
        }
    }
}
