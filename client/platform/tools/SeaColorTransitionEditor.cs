namespace Tidewarden.Client;

/// <summary>Records the sea's colours for each view of the camera.</summary>
public sealed class SeaColorTransitionEditor : Component
{
    [Bound] private Curve _curve = Curve.Linear;

    private readonly List<CameraStatus> _status = [];
    private Climate? _seaMat;

    public List<ParmStruct> parms { get; } = [];

    /// <summary>What was recorded for the wheel's view when <see cref="InitParm"/> last looked; null for nothing.</summary>
    public ParmStruct? CurrentParm { get; private set; }

    /// <summary>The views that had a record in <see cref="parms"/> at the last <see cref="MakeList"/>.</summary>
    public IReadOnlyList<CameraStatus> Statuses => _status;

    /// <summary>The climate from which the sea in view has its colours. Null while there is no sea.</summary>
    public Climate? Sea
    {
        get
        {
            if (_seaMat.Alive() is null) InitParm();
            return _seaMat;
        }
    }

    public void MakeList()
    {
        _status.Clear();
        _status.AddRange(parms.Select(parm => parm._statu));
    }

    /// <summary>Takes the first sea below its node, else the one of the player's island or of the login page.</summary>
    public void InitParm()
    {
        _seaMat = Node.GetBelow<Climate>() ?? Global.selfIsland.Alive()?.Node.GetBelow<Climate>() ?? World.Find<Climate>();
        int wheel = parms.FindIndex(parm => parm._statu == CameraStatus.Wheel);
        if (wheel >= 0) CurrentParm = parms[wheel];
    }

    /// <summary>Replaces what was recorded for the present view.</summary>
    public void RecordData()
    {
        if (Sea is not { } sea) return;
        var parm = new ParmStruct(
            Global.Camera?.Status ?? CameraStatus.None, 0, sea.SeaDeep, sea.SeaShallow, sea.SeaShore,
            sea.DeepReach, sea.ShallowReach, sea.ShoreReach,
            sea.Foam, sea.Ring, sea.FoamReach, sea.RingReach, new Curve([.. _curve.Keys]));
        int index = parms.FindIndex(other => other._statu == parm._statu);
        if (index < 0) parms.Add(parm);
        else parms[index] = parm;
    }

    public void TweenMatParms(ParmStruct parm)
    {
    }

    protected override void Awake()
    {
        MakeList();
        InitParm();
    }

    public readonly record struct ParmStruct(
        CameraStatus _statu, float _time, Color _waterFarColor, Color _waterMiddleColor, Color _waterNearColor,
        float _waterFarColorRange, float _waterMiddleColorRange, float _waterNearColorRange,
        Color _edgeWaveColor_1, Color _edgeWaveColor_2, float _edgeWaveColor_1_range, float _edgeWaveColor_2_range, Curve _curve);
}
