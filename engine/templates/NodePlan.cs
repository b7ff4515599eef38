namespace Tidewarden.Engine;

/// <summary>A node of a template with all its parts put in and all its values read, ready to be made many times.</summary>
internal sealed class NodePlan(string name)
{
    public string Name { get; set; } = name;

    public bool Active { get; set; } = true;

    /// <summary>Whether the template says where the node stands; if not, it fills an interface parent.</summary>
    public bool IsPlaced { get; set; }

    /// <summary>Where the children of a "use" of this node's template go, if here.</summary>
    public int? Slot { get; set; }

    /// <summary>Applied in order, so a later one overrides the kit's.</summary>
    public List<Action<Node>> Settings { get; } = [];

    public List<ObjectPlan> Components { get; } = [];

    public List<NodePlan> Children { get; } = [];

    public IEnumerable<NodePlan> Branch() => Children.SelectMany(child => child.Branch()).Prepend(this);

    public NodePlan? Find(string path) =>
        path.Split('/').Aggregate((NodePlan?)this, (at, name) => at?.Children.Find(child => child.Name == name));

    /// <summary>Makes the nodes and their still empty components, and lists the components.</summary>
    public Node Make(Node? parent, bool active, List<(ObjectPlan Plan, Component Component)> made)
    {
        var node = new Node(Name, parent, active);
        if (!IsPlaced && parent?.Rect is not null) node.EnsureRect().Fill();
        foreach (Action<Node> setting in Settings) setting(node);
        foreach (ObjectPlan component in Components) made.Add((component, node.Add(component.Type)));
        foreach (NodePlan child in Children) child.Make(node, child.Active, made);
        return node;
    }
}
