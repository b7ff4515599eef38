using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.EnumUnionCompetitionRoundType;

namespace Tidewarden.Client;

/// <summary>The teams' names over their ships, cut short while those lie close together.</summary>
public sealed class UIUnionCompetitionNameBoardManager : Component
{
    private const int PoolSize = 8;

    /// <summary>Side by side at the start, names are wider than ships: they stand on rows, one above the other.</summary>
    private const int Rows = 3;
    private const float RowHeight = 25, ArrangeDelay = 0.1f;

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
            node.SetActive(true);
        });
        ArrangeRows();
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

        // Behind the curtain the ships are still on their way to their start places.
        CancelCalls();
        After(ArrangeDelay, ArrangeRows);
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

    private void ArrangeRows()
    {
        foreach ((int i, UIUnionCompetitionNameBoard board) in _listNameBoards.OrderBy(static board => board.Across).Index()) board.Raise = i % Rows * RowHeight;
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

    /// <summary>How far to the right its ship lies.</summary>
    public float Across => _targeTransform?.LocalPosition.X ?? 0;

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
