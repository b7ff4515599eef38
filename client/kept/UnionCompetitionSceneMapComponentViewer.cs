namespace Tidewarden.Client;

/// <summary>Shows all the scenery at once, for looking at the scene without a race.</summary>
public sealed class UnionCompetitionSceneMapComponentViewer : Component
{
    private const float Delay = 1.5f;

    private UnionCompetitionSceneMap? _unionCompetitionSceneMap;

    protected override void Awake()
    {
        _unionCompetitionSceneMap = Node.Get<UnionCompetitionSceneMap>();
        _unionCompetitionSceneMap?.InitializeTempletes();
    }

    protected override void OnEnable() => After(Delay, () => _unionCompetitionSceneMap?.ViewAll());
}
