using pb;

namespace Tidewarden.Client;

/// <summary>The steps of the tutorial. Every list is in the table's order.</summary>
public sealed class NoviceGuideData
{
    private readonly OrderedDictionary<int, NoviceGuideStepData> _noviceGuideDataDict = [];

    public NoviceGuideData(NoviceGuideConfigAry table)
    {
        int island = 1;
        foreach (NoviceGuideConfig row in table.Ary)
        {
            var step = NoviceGuideStepData.Create(row, island);
            FinalStepId = step.StepId;
            _noviceGuideDataDict[step.StepId] = step;
            if (step is NoviceGuideAnimationData { AnimationType: GuideAnimationType.PassIsland }) island++;
        }
    }

    /// <summary>That of the last row, which need not be the highest.</summary>
    public int FinalStepId { get; }

    private IEnumerable<NoviceGuideStepData> Steps => _noviceGuideDataDict.Values;

    public bool HasStep(int stepId) => _noviceGuideDataDict.ContainsKey(stepId);

    /// <summary>For a step that the table lacks, one without an action.</summary>
    public NoviceGuideStepData GetGuideStepDataByID(int stepId) => _noviceGuideDataDict.GetValueOrDefault(stepId) ?? new NoviceGuideStepData(stepId);

    public List<NoviceGuideStepData> GetGuideStepDataListByActionId(GuideActionIdType action) => [.. Steps.Where(step => step.actionType == action)];

    public List<NoviceGuideWheelPlayData> GetWheelDataBySubType(string type) =>
        [.. Steps.OfType<NoviceGuideWheelPlayData>().Where(step => step.Type == type)];

    public List<int> GetAllAttackStealActionId() =>
    [
        .. Steps.OfType<NoviceGuideWheelPlayData>().Where(static step => step.Type is WheelItemType.Attack or WheelItemType.Steal)
            .Select(static step => step.StepId),
    ];

    public NoviceGuideWheelPlayData? GetFirstWheelDestinyData() => GetWheelDataBySubType(WheelItemType.Destiny).FirstOrDefault();

    /// <summary>The first raid after that step.</summary>
    public NoviceGuideWheelPlayData? GetNearWheelStealDataByCurrentStepId(int stepId) =>
        GetWheelDataBySubType(WheelItemType.Steal).Find(step => step.StepId > stepId);

    public bool IsActionFirstShow(int stepId, string type) => GetWheelDataBySubType(type) is [var first, ..] && first.StepId == stepId;

    /// <summary>True also when the table has no spin of that type.</summary>
    public bool IsActionFinalShow(int stepId, string type) => GetWheelDataBySubType(type) is not [.., var last] || last.StepId == stepId;

    public bool IsNowAndNextActionSame(int stepId) =>
        HasStep(stepId + 1) && GetGuideStepDataByID(stepId + 1).actionType == GetGuideStepDataByID(stepId).actionType;

    /// <summary>Like the two below, 0 when there is none.</summary>
    public int GetFirstBuildActionStepID() => Steps.OfType<NoviceGuideBuildBuildingData>().FirstOrDefault()?.StepId ?? 0;

    public int GetWheelShowActionStepID() =>
        Steps.OfType<NoviceGuideAnimationData>().FirstOrDefault(static step => step.AnimationType == GuideAnimationType.WheelShow)?.StepId ?? 0;

    public int GetFinalPlotStepID() => Steps.OfType<NoviceGuidePlotData>().LastOrDefault()?.StepId ?? 0;
}
