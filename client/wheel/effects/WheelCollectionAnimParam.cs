namespace Tidewarden.Client;

/// <summary>An activity's wish to have icons fly from the wheel to its entrance.</summary>
public sealed class WheelCollectionAnimParam
{
    private const int MostIcons = 5;
    private const float Scatter = 0.3f;

    private readonly Node? _transEnd;
    private Vector3 _startPosCenter;

    /// <param name="hasFinishProgress">The activity plays something of its own afterwards, for which the spin button waits.</param>
    public WheelCollectionAnimParam(string id, bool hasFinishProgress, int count)
    {
        ActId = id;
        HasFinishProgress = hasFinishProgress;
        Count = Math.Min(count, MostIcons);
        ActivityCenterMgr center = ActivityCenterMgr.Instance;

        // An activity for which the bar has no room is in the activity panel, so its icons fly to the panel's entrance.
        Rect? entrance = center.FindEntrance(id, ActivityPosition.MainTopLeft, ActivityPosition.MainTopRight)
            ?? center.FindEntrance(ActivityName.ActivityEntrance, ActivityPosition.MainTopRight);
        _transEnd = entrance?.Node;
        Icon = Global.Assets.WheelCollectionAnimIcons?.Get(id);
    }

    public string ActId { get; }
    public bool Valid { get; set; }
    public Sprite? Icon { get; }
    public int Count { get; }
    public bool HasFinishProgress { get; }

    public Action? CallBack1stArrive { get; set; }
    public Action? CallBackEveryArrive { get; set; }
    public Action? CallBackLastArrive { get; set; }

    /// <summary>Called once, when all have landed, with whether anybody plays something afterwards; at once with false if nothing flies.</summary>
    public Action<bool>? CallBackAllArriveFinish { get; set; }

    public Vector3 EndPos => _transEnd.Alive()?.Position ?? Vector3.Zero;

    /// <summary>Another place at every read.</summary>
    public Vector3 StartPos => _startPosCenter + new Vector3(Chance.Show.OnCircle() * MathF.Sqrt(Chance.Show.Value) * Scatter, 0);

    public void SetStartPos(float x, float y, float z) => _startPosCenter = new Vector3(x, y, z);
}
