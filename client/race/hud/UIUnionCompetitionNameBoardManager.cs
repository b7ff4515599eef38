using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.EnumUnionCompetitionRoundType;

namespace Tidewarden.Client;

/// <summary>The teams' names over their ships, cut short while those lie close together.</summary>
public sealed class UIUnionCompetitionNameBoardManager : Component
{
    private const int PoolSize = 8;
    private const float StartStep = 24;

    [Bound] private Node _objNameBoardTemplete = null!;

    private readonly List<UIUnionCompetitionNameBoard> _listNameBoards = [];
    private ObjectPool _nameBoardPool = null!;
    private UnionCompetitionModel? _competitionModel;
    private UnionCompetitionSceneShipManager? _shipMananger;
    private Camera? _targetCamera;

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(
        UnionCompetitionModel competitionModel, UnionCompetitionSceneShipManager shipManager, Camera camera, Action<bool>? onInitializeResult)
    {
        (_competitionModel, _shipMananger, _targetCamera) = (competitionModel, shipManager, camera);
        InitShipListener();
        shipManager.OnShipChangedEvent += InitShipListener;
        competitionModel.ProcessInfo.OnRoundProcessInfoChangedEvent += ResetNameShortenState;
        onInitializeResult?.Invoke(true);
        yield break;
    }

    public void InitShipListener()
    {
        foreach (UIUnionCompetitionNameBoard board in _listNameBoards)
        {
            board.FollowTarget(null, null);
            _nameBoardPool.Recycle(board.Node);
        }

        _listNameBoards.Clear();
        _shipMananger?.LoopMemberShipDo((_, ship) =>
        {
            Node node = _nameBoardPool.Retrive();
            MapUtil.ResetParentAndTransformToRaw(node, _objNameBoardTemplete.Parent);
            var board = node.Require<UIUnionCompetitionNameBoard>();
            _listNameBoards.Add(board);
            board.SetNameShortenState(NeedShortenName());
            board.FollowTarget(ship, _targetCamera);

            // Side by side at the start, every other name stands higher; the own lies over all.
            board.Raise = _listNameBoards.Count % 2 * StartStep;
            node.SetActive(true);
        });
        _listNameBoards.Find(static board => board.IsMyTeam)?.Node.SiblingIndex = int.MaxValue;
    }

    public bool NeedShortenName() => _competitionModel?.ProcessInfo is not { } info || info.GetCompetitionRoundType() == CompetitionRoundTypeNone
        || info.GetCompetitionRoundScheduleType() == CompetitionRoundScheduleTypeStandBy;

    public void ResetNameShortenState()
    {
        foreach (UIUnionCompetitionNameBoard board in _listNameBoards)
        {
            board.SetNameShortenState(NeedShortenName());
            board.RefreshNameText();
        }
    }

    /// <summary>The boards follow the ships.</summary>
    public void Reset()
    {
    }

    protected override void Awake()
    {
        _objNameBoardTemplete.SetActive(false);
        _nameBoardPool = new ObjectPool(_objNameBoardTemplete, PoolSize, autoRecycle: false);
    }

    protected override void OnDestroy()
    {
        _shipMananger?.OnShipChangedEvent -= InitShipListener;
        _competitionModel?.ProcessInfo.OnRoundProcessInfoChangedEvent -= ResetNameShortenState;
        _nameBoardPool?.Destroy();
    }
}

/// <summary>One name.</summary>
public sealed class UIUnionCompetitionNameBoard : Component
{
    private const int ShortLength = 4;

    [Bound] private Text _textNameOthers = null!, _textMyTeam = null!;

    private Node? _targeTransform;
    private Camera? _targetCamera;
    private UnionCompetitionSceneShip? _shipItem;
    private bool _needShorten;

    /// <summary>Points above its usual place.</summary>
    public float Raise { get; set; }

    public bool IsMyTeam => _shipItem?.IsMyTeam() == true;

    public void FollowTarget(UnionCompetitionSceneShip? shipItem, Camera? targetCamera)
    {
        (_shipItem, _targetCamera, _targeTransform) = (shipItem, targetCamera, shipItem?.Node);
        if (shipItem is null)
        {
            Node.SetActive(false);
            return;
        }

        RefreshNameText();
        _textMyTeam.Node.SetActive(shipItem.IsMyTeam());
        _textNameOthers.Node.SetActive(!shipItem.IsMyTeam());
    }

    public void RefreshNameText()
    {
        if (_shipItem?.GetTeamName() is not { } name) return;
        _textNameOthers.Value = _textMyTeam.Value = _needShorten ? Utils.ShortenNick(name, ShortLength) : name;
    }

    public void SetNameShortenState(bool needShorten) => _needShorten = needShorten;

    protected override void LateUpdate()
    {
        if (_targeTransform.Alive() is not { } ship || _targetCamera.Alive() is not { } camera || Global.UiCamera is not { } ui) return;
        float depth = ui.WorldToScreen(Node.Position).Z;
        Vector3 place = camera.WorldToScreen(ship.Position);
        Node.Position = ui.ScreenToWorld(new Vector3(place.X, place.Y + Raise, depth));
    }
}
