using pb;

namespace Tidewarden.Client;

/// <summary>
/// The result of a round, so far in a plain window. It is opened with the model, the settlement, and whether the round's end has opened
/// it; then it shows the reward as it closes.
/// </summary>
public sealed class UIUnionCompetitionSettlement : UIWin
{
    private UnionCompetitionModel? _competitionModel;
    private CommonRewardData? _reward;

    protected override void OnOpen(object? openParams)
    {
        Listeners.On(UnionCompetitionInnerEvents.PrepareToExit, CloseWithoutParam);
        if (openParams as object[] is not [UnionCompetitionModel model, UnionCompetitionSettlementNotify settlement, bool autoOpen]) return;
        _competitionModel?.OnCompetitionResetEvent -= CloseWithoutParam;
        _competitionModel = model;
        model.OnCompetitionResetEvent += CloseWithoutParam;
        if (autoOpen) _reward = settlement.RewardData;
    }

    protected override void OnClose()
    {
        base.OnClose();
        _competitionModel?.OnCompetitionResetEvent -= CloseWithoutParam;
        if (_reward is not null) RewardMgr.Instance.GetRewardDisplayInfo(_reward).Display();
        (_competitionModel, _reward) = (null, null);
    }
}
