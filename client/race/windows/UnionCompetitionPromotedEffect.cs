using pb;

namespace Tidewarden.Client;

/// <summary>Tells the crew whether it goes on, and after the final which place it has won, there and in the world.</summary>
public sealed class UnionCompetitionPromotedEffect : Component
{
    private const float RankSeconds = 2.5f;

    [Bound] private Node _promotedObj = null!, _notQualifyObj = null!, _finalResultObj = null!;
    [Bound] private Text _placeText = null!, _resultRankText = null!;

    /// <summary>The rank in the world. To show or hide it, its parent node is switched on or off.</summary>
    [Bound] private Text _resultRankParentText = null!;

    private RaceResult? _result;

    public void Init(UnionCompetitionModel competitionModel, UnionCompetitionSettlementNotify settlement)
    {
        RaceResult result = new(competitionModel, settlement, IsRoundEnd: true);
        _result = result;
        bool isFinal = result.IsFinal;
        _finalResultObj.SetActive(isFinal);
        _resultRankParentText.Node.Parent!.SetActive(isFinal);
        _promotedObj.SetActive(!isFinal && GetPromoted());
        _notQualifyObj.SetActive(!isFinal && !GetPromoted());
        CancelCalls();
        if (isFinal)
        {
            After(RankSeconds, HideResultRankText);
            ShowFinalResultEffect();
        }

        if (isFinal || GetPromoted()) UnionCompetitionReport();
    }

    public bool GetPromoted() => _result?.Mine is { Promoted: 1 };

    /// <summary>In the world; 0 for a team that was not there.</summary>
    public uint GetRank() => _result?.Mine?.WorldRank ?? 0;

    public void ShowFinalResultEffect()
    {
        _placeText.Value = _result?.PlaceText ?? "";
        _resultRankText.Value = _resultRankParentText.Value = $"{GetRank()}";
    }

    public void HideResultRankText() => _resultRankParentText.Node.Parent!.SetActive(false);

    public void UnionCompetitionReport() =>
        HTTP.Submit(URLs.ReportTask, new Form { ["taskType"] = "finishUnionComp", ["num"] = 1 }, callback: null);
}
