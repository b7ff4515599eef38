namespace Tidewarden.Server;

/// <summary>The methods that answer one path: those that a field of the form chooses, and one for all other forms.</summary>
internal sealed class PathEndpoints(Access access)
{
    private readonly List<(string Field, string Value, Endpoint Endpoint)> _chosen = [];
    private Endpoint? _otherwise;

    public Access Access => access;

    public void Add(PathAttribute mark, Endpoint endpoint)
    {
        if (mark.Access != access)
            throw new InvalidOperationException($"The methods of {mark.Path} differ in their access.");
        bool isTaken = mark.Field == null ? _otherwise != null : _chosen.Exists(one => (one.Field, one.Value) == (mark.Field, mark.Value));
        if (isTaken) throw new InvalidOperationException($"Two methods answer {mark.Path} {mark.Field} {mark.Value}");
        if (mark.Field == null) _otherwise = endpoint;
        else _chosen.Add((mark.Field, mark.Value, endpoint));
    }

    public Endpoint? For(Form form)
    {
        foreach ((string field, string value, Endpoint endpoint) in _chosen)
        {
            if (form.Text(field) == value) return endpoint;
        }

        return _otherwise;
    }

    /// <summary>What the form says in the fields that choose.</summary>
    public string ChoiceOf(Form form) => string.Join(", ", _chosen.Select(one => $"{one.Field}={form.Text(one.Field)}").Distinct());
}
