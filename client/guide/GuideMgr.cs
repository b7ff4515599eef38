namespace Tidewarden.Client;

/// <summary>Runs the guides, one at a time.</summary>
public sealed class GuideMgr : PlainSingleton<GuideMgr>
{
    private static readonly Dictionary<GuideID, Type> Classes = TypeScan.Marked<GuideAttribute>()
        .ToDictionary(found => found.Mark.Id, found => found.Type);

    private readonly List<GuideBase> _guideList = [];
    private readonly Dictionary<GuideTargetID, (Node Node, GuideTargetType Type)> _targets = [];
    private GuideBase? _curGuide;
    private long _finished;

    /// <summary>The pop-up that was switched on last; empty once one is switched off.</summary>
    public string CurrentWinName { get; set; } = "";

    /// <summary>A forced guide is running.</summary>
    public bool IsGuideing => _curGuide is ForceGuideBase;

    /// <summary>A forced guide other than the novice guide is running.</summary>
    public bool IsNotNoviceGuideing => _curGuide is ForceGuideBase { Type: not GuideID.Novice };

    /// <summary>Seconds for which a won shield stands still during the novice guide.</summary>
    public float wheelAnimationPauseTime { get; set; } = 1;

    public void InvokeEvent(GuideEvent guideEvent, params object?[] args)
    {
    }

    public void SetTarget(GuideTargetID id, Node node, GuideTargetType type) => _targets[id] = (node, type);

    public Node? GetTarget(GuideTargetID id) => _targets.GetValueOrDefault(id).Node.Alive();

    public bool IsGuideFinish(GuideID id) => id != GuideID.None && (_finished >> ((int)id - 1) & 1) != 0;

    public bool IsForceGuideingById(GuideID id) => _curGuide is ForceGuideBase guide && guide.Type == id;

    public bool IsOptionalGuideingById(GuideID id) => _curGuide is OptionalGuideBase guide && guide.Type == id;

    /// <summary>Starts a guide or queues it, unless the player has finished it. One whose class is not written yet does nothing.</summary>
    public void ActiveGuide(GuideID id, params object?[] args)
    {
        if (IsGuideFinish(id) || _curGuide?.Type == id || _guideList.Exists(guide => guide.Type == id)) return;
        if (!Classes.TryGetValue(id, out Type? guideClass)) return;
        _guideList.Add((GuideBase)Activator.CreateInstance(guideClass, args)!);
        if (_curGuide is OptionalGuideBase) _curGuide.Exit();
        Execute();
    }

    /// <summary>Tells the server that a guide is finished; it counts as such once the server has agreed.</summary>
    public void ReportGuide(GuideID id) => CoroutineProxy.Start(Report(id));

    [OnLogin(LoginStep.FinishedGuides)]
    internal static void ReadFinished(JsonNode? reply) => Instance._finished = reply.GetLong("guideMark");

    private void Execute()
    {
        if (_curGuide is not null || _guideList is not [var next, ..]) return;
        _guideList.RemoveAt(0);
        CoroutineProxy.Start(Drive(_curGuide = next));
    }

    // The steps are a routine of their own: a forced guide whose step throws still gives the screen back.
    private IEnumerator Drive(GuideBase guide)
    {
        Routine steps = CoroutineProxy.Start(guide.StartGuide());
        try
        {
            do
            {
                yield return null;
                if (steps.IsDone && guide is ForceGuideBase) guide.Exit();
                else guide.Update();
            }
            while (!guide.IsExiting);
            guide.OnGuideExit();
        }
        finally
        {
            steps.Stop();
            guide.Release();
            _curGuide = null;
            if (!guide.IsExiting) _guideList.Clear(); // the scene has ended
        }

        guide.OnExitDone();
        Execute();
    }

    private IEnumerator Report(GuideID id)
    {
        HTTPOperation request = HTTP.Submit(URLs.GuideMark, new Form { ["pos"] = (int)id });
        yield return request;
        if (request.GetJsonData().GetRequestRet() == 0) _finished |= 1L << ((int)id - 1);
    }
}
