namespace Tidewarden.Client;

/// <summary>Dresses the skeleton that all lucky boxes share. At each event of its animations it restarts the child of the event's name.</summary>
public sealed class LuckyBoxFigure : Component
{
    [Bound] private Sprite _body = null!, _lid = null!;

    protected override void Awake()
    {
        var figure = Node.Require<Skeleton>();
        figure.Attach("body", _body);
        figure.Attach("lid", _lid);
        figure.Fired += fired => Node.Find(fired.Name)?.Restart();
    }
}
