namespace Tidewarden.Client;

/// <summary>Runs the guides, one at a time.</summary>
public sealed class GuideMgr : PlainSingleton<GuideMgr>
{
    private readonly Dictionary<GuideTargetID, (Node Node, GuideTargetType Type)> _targets = [];
    private long _finished;

    /// <summary>The pop-up that was switched on last; empty once one is switched off.</summary>
    public string CurrentWinName { get; set; } = "";

    /// <summary>A forced guide is running.</summary>
    public bool IsGuideing { get; internal set; }

    /// <summary>A forced guide other than the novice guide is running.</summary>
    public bool IsNotNoviceGuideing { get; internal set; }

    /// <summary>Seconds for which a won shield stands still during the novice guide.</summary>
    public float wheelAnimationPauseTime { get; set; } = 1;

    public void InvokeEvent(GuideEvent guideEvent, params object?[] args)
    {
    }

    public void SetTarget(GuideTargetID id, Node node, GuideTargetType type) => _targets[id] = (node, type);

    public Node? GetTarget(GuideTargetID id) => _targets.GetValueOrDefault(id).Node.Alive();

    public bool IsGuideFinish(GuideID id) => id != GuideID.None && (_finished >> ((int)id - 1) & 1) != 0;

    public bool IsForceGuideingById(GuideID id) => false;

    /// <summary>Starts a guide, unless the player has finished it.</summary>
    public void ActiveGuide(GuideID id, params object?[] args)
    {
    }

    /// <summary>Tells the server that a guide is finished; it counts as such once the server has agreed.</summary>
    public void ReportGuide(GuideID id) => CoroutineProxy.Start(Report(id));

    [OnLogin(LoginStep.FinishedGuides)]
    internal static void ReadFinished(JsonNode? reply) => Instance._finished = reply.GetLong("guideMark");

    private IEnumerator Report(GuideID id)
    {
        HTTPOperation request = HTTP.Submit(URLs.GuideMark, new Form { ["pos"] = (int)id });
        yield return request;
        if (request.GetJsonData().GetRequestRet() == 0) _finished |= 1L << ((int)id - 1);
    }
}
