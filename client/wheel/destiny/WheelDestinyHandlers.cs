using pb;

namespace Tidewarden.Client;

/// <summary>A jackpot that is a card to scratch.</summary>
public sealed class WheelDestinyScratchCardHandler : WheelDestinyHandlerBase
{
    private ScratchCardZhuanpanDestiny _data = new();

    public override bool BringsEnergy => _data.RewardData?.Reward.Any(static prize => prize.Type == PropertyNames.Energy) == true;

    public override void ParseRewardData(JsonNode? json)
    {
        base.ParseRewardData(json);
        _data = ProtocolHelper.Deserialize<ScratchCardZhuanpanDestiny>(Convert.FromBase64String(json.GetString("scratchCard"))) ?? _data;
    }

    public override IEnumerator PlayReward()
    {
        yield return UIScratchCardWheel.OpenCard(_data);
        while (RewardMgr.Instance.IsDisplayingReward) yield return null;

        // Also when the card could not be shown, its energy must not stay hidden.
        if (BringsEnergy) Global.userData.Energy.ResumeValueOnShow();
    }
}
