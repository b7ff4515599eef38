using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.EnumUnionCompetitionRoundType;

namespace Tidewarden.Client;

/// <summary>The teams' names over their ships, cut short while the ships lie close together. A name moves up to make room for others.</summary>
public sealed class UIUnionCompetitionNameBoardManager : Component
{
    private const int PoolSize = 8;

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
        _competitionModel = competitionModel;
        _shipMananger = shipManager;
        _targetCamera = camera;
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

        // The own name keeps its place, and lies over the others.
        int own = _listNameBoards.FindIndex(static board => board.IsMyTeam);
        if (own < 0) return;
        (_listNameBoards[0], _listNameBoards[own]) = (_listNameBoards[own], _listNameBoards[0]);
        _listNameBoards[0].Node.SiblingIndex = int.MaxValue;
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

    protected override void LateUpdate()
    {
        for (int i = 0; i < _listNameBoards.Count; i++)
        {
            UIUnionCompetitionNameBoard board = _listNameBoards[i];
            board.MoveToShip();
            for (int other = 0; other < i; other++)
                if (board.TryClimbOver(_listNameBoards[other])) other = -1;
            board.Climb();
        }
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

    /// <summary>In points: what two names need, and how far one moves in a second.</summary>
    private const float Height = 25, Gap = 6, ClimbSpeed = 110;

    [Bound] private Text _textNameOthers = null!, _textMyTeam = null!;

    private Node? _targeTransform;
    private Camera? _targetCamera;
    private UnionCompetitionSceneShip? _shipItem;
    private bool _needShorten;

    /// <summary>Where the ship lies; how far above that the name is to be, and how far it is now.</summary>
    private Vector3 _place;
    private float _level, _climbed;
    private bool _isNew;

    public bool IsMyTeam => _shipItem?.IsMyTeam() == true;

    private float Width => (IsMyTeam ? _textMyTeam : _textNameOthers).PreferredWidth;

    public void FollowTarget(UnionCompetitionSceneShip? shipItem, Camera? targetCamera)
    {
        _shipItem = shipItem;
        _targetCamera = targetCamera;
        _targeTransform = shipItem?.Node;
        _isNew = true;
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
        _isNew = true; // a longer name would lie on its neighbours while it climbs
    }

    public void SetNameShortenState(bool needShorten) => _needShorten = needShorten;

    internal void MoveToShip()
    {
        if (_targeTransform.Alive() is not { } ship || _targetCamera.Alive() is not { } camera || Global.UiCamera is not { } ui) return;
        float depth = ui.WorldToScreen(Node.Position).Z;
        Vector3 place = camera.WorldToScreen(ship.Position);
        Node.Position = ui.ScreenToWorld(new Vector3(place.X, place.Y, depth));
        _place = Node.LocalPosition;
        _level = 0;
    }

    /// <summary>Moves this name's place above the other name if the two would overlap, and says whether it did.</summary>
    internal bool TryClimbOver(UIUnionCompetitionNameBoard other)
    {
        // One that is up there already stays a little longer: ships side by side change places all the time.
        float above = _place.Y + _level - other._place.Y - other._level, stay = _climbed > 1 ? Gap : 0;
        if (above > Height - 1 || above < 1 - Height - stay || Math.Abs(_place.X - other._place.X) > (Width + other.Width) / 2 + Gap + stay)
            return false;
        _level += Height - above;
        return true;
    }

    internal void Climb()
    {
        // Before the start the camera comes and goes over a full row of names, which leaves no room to climb past each other.
        _climbed = _isNew || _needShorten ? _level : _climbed + Math.Clamp(_level - _climbed, -ClimbSpeed * Time.Delta, ClimbSpeed * Time.Delta);
        _isNew = false;
        Node.LocalPosition = _place + new Vector3(0, _climbed, 0);
    }
}
