namespace Tidewarden.Client;

internal sealed class AttackResult : SectorResult
{
    private const float Seconds = 2.767f;

    public override string Statistic => StatisticNames.WheelAttack;

    public override bool IsSpecial => true;

    public override string LeadIn => "WheelAttack/Attack";

    public override bool TryRead(SpinReply spin) => AttackController.Instance?.Initialize(spin.Data, spin.Charged) == true;

    public override IEnumerator Show(WheelEffect stage, Wheel.ResultInfo result)
    {
        AttackController.Instance?.MoveToAttack();
        yield return Wait.Seconds(Seconds);
    }
}

internal sealed class RaidResult : SectorResult
{
    public override string Statistic => StatisticNames.WheelSteal;

    public override bool IsSpecial => true;

    public override string LeadIn => "WheelSteal/Steal";

    public override bool TryRead(SpinReply spin) => Global.stealController.Alive()?.Initialize(spin.Data, spin.Charged) == true;

    public override IEnumerator Show(WheelEffect stage, Wheel.ResultInfo result) => stage.Rounds.Steal();
}

internal sealed class SealResult : SectorResult
{
    public override string Statistic => StatisticNames.WheelSeal;

    public override bool IsSpecial => true;

    public override string LeadIn => "WheelSeal/Seal";

    public override bool TryRead(SpinReply spin) => WheelSealMgr.Instance.PrepareAttack(spin.Data);

    public override IEnumerator Show(WheelEffect stage, Wheel.ResultInfo result) => stage.Rounds.Seal();
}
