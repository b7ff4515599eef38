namespace Tidewarden.Client;

/// <summary>
/// Flies the points that a spin has earned to their activities' entrances. Requests that come together are one task of the queue, for
/// which the spin button waits; those that come meanwhile fly right after.
/// </summary>
public sealed class WheelCollectionAnimMgr : LoginSingleton<WheelCollectionAnimMgr>
{
    private const float WaitProgressTime = 2, appearMin = 0.1f, appearMax = 0.18f, groupGap = 0.42f;

    /// <summary>In units of the interface's world, a second.</summary>
    private const float speed = 3.69f;
    private const float StartHeight = 0.6f;

    private readonly List<WheelCollectionAnimParam> _waiting = [];
    private readonly Dictionary<string, Curve> _dictCurve = [];
    private bool _isInvoke;
    private int _invokeCount;
    private Node? _root;

    public bool IsPlaying { get; private set; }

    public bool CanShow => NavigationMgr.Instance.IsOnWheelPage && GameStateMgr.Instance.ContentEnabled;

    public Node Root => _root = _root.Alive() ?? new Node("animCollection", Global.Canvas!.Popup.Node);

    public void SetCollectIconSkin(string actId, Sprite? icon)
    {
        if (icon is not null) Global.Assets.WheelCollectionAnimIcons?.Set(actId, icon);
    }

    public void Show(WheelCollectionAnimParam param)
    {
        bool isShown = ActivityCenterMgr.Instance.IsActivityShow(param.ActId);
        if (isShown && param.Icon is null) Debug.LogError($"WheelCollectionAnimIcons has no picture for \"{param.ActId}\"");
        if (!isShown || param.Icon is null || param.Count < 1)
        {
            param.CallBackAllArriveFinish?.Invoke(false);
            return;
        }

        _waiting.Add(param);
        if (_isInvoke) return;
        _isInvoke = true;
        GameStateMgr.Instance.WheelButonEnabled.SetValue(false, GameStateChannel.WheelCollectionAnim);
        new GameTask(FlyBatch, TaskPriority.WheelResultCollectAnim, () => CanShow).Invoke();
    }

    // One activity's fault must not keep the spin button from coming back.
    private static void Tell(Action? callback)
    {
        if (callback is not null) Log.Guard(callback);
    }

    private IEnumerator FlyBatch()
    {
        IsPlaying = true;
        try
        {
            // Whoever asked in the frame in which the task started belongs to the first run.
            yield return null;
            while (_waiting.Count > 0)
            {
                List<WheelCollectionAnimParam> flown = [];
                while (_waiting.Count > 0) yield return FlyAllGroups(flown);

                bool hasFinishProgress = flown.Exists(param => param.HasFinishProgress);
                foreach (WheelCollectionAnimParam param in flown)
                    Tell(() => param.CallBackAllArriveFinish?.Invoke(hasFinishProgress));
                if (hasFinishProgress) yield return Wait.Seconds(WaitProgressTime);
                while (IslandChampionshipMgr.Instance.IsWaitOrPlayingRankRise && _waiting.Count == 0) yield return null;
            }
        }
        finally
        {
            _isInvoke = false;
            IsPlaying = false;
            GameStateMgr.Instance?.WheelButonEnabled.SetValue(true, GameStateChannel.WheelCollectionAnim);
        }
    }

    /// <summary>One run, of all that wait: from left to right, and until the last icon has landed.</summary>
    private IEnumerator FlyAllGroups(List<WheelCollectionAnimParam> flown)
    {
        WheelCollectionAnimParam[] run = [.. _waiting.OrderBy(param => (param.EndPos.X, param.EndPos.Y))];
        _waiting.Clear();
        flown.AddRange(run);
        Vector3 start = Global.Canvas!.Popup.Node.Position;
        foreach ((int index, WheelCollectionAnimParam param) in run.Index())
        {
            if (index > 0) yield return Wait.Seconds(groupGap);
            param.SetStartPos(start.X, start.Y + StartHeight, start.Z);
            _invokeCount++;
            CoroutineProxy.Start(FlyGroup(param));
        }

        while (_invokeCount > 0) yield return null;
    }

    private IEnumerator FlyGroup(WheelCollectionAnimParam param)
    {
        int landed = 0;
        for (int i = 0; i < param.Count; i++)
        {
            GameStateUtils.DisableInputUntil(Fly(param, OnLanded));
            yield return Wait.Seconds(Chance.Show.Range(appearMin, appearMax));
        }

        void OnLanded()
        {
            Tell(param.CallBackEveryArrive);
            if (++landed == 1) Tell(param.CallBack1stArrive);
            if (landed < param.Count) return;
            Tell(param.CallBackLastArrive);
            _invokeCount--;
        }
    }

    private IEnumerator Fly(WheelCollectionAnimParam param, Action onLanded)
    {
        Vector3 start = param.StartPos;
        Image icon = new Node(param.ActId, Root).Add<Image>(image =>
        {
            image.Sprite = param.Icon;
            image.CatchesPointer = false;
        });
        icon.SetNativeSize();
        Curve moveX = CurveOf("moveX");
        Curve moveY = CurveOf("moveY");
        Curve scale = CurveOf("scale");
        Curve alpha = CurveOf("alpha");
        yield return Utils.CallbackTimer(Vector3.Distance(start, param.EndPos) / speed, t =>
        {
            if (icon.IsDestroyed) return;
            icon.Node.Position = start + (param.EndPos - start) * new Vector3(moveX.Evaluate(t), moveY.Evaluate(t), 0);
            icon.Node.LocalScale = new Vector3(scale.Evaluate(t));
            icon.Alpha = alpha.Evaluate(t);
        });
        yield return null;
        icon.Node.Alive()?.Destroy();
        AudioPlayer.Play("WheelEnergyArrive.mp3");
        onLanded();
    }

    private Curve CurveOf(string name)
    {
        if (_dictCurve.TryGetValue(name, out Curve? known)) return known;
        Curve curve = CurveRecord.GetActCollectionCurve(name);
        _dictCurve[name] = curve;
        return curve;
    }
}
