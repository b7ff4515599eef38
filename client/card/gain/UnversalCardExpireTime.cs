namespace Tidewarden.Client;

/// <summary>Counts down the wild card's time in the text of its node.</summary>
public sealed class UnversalCardExpireTime : Component
{
    private Text SelfText => field ??= Node.Require<Text>();

    protected override void OnEnable() => Run(CountDown());

    private IEnumerator CountDown()
    {
        while (GuardCardMgr.Instance.UniversalCardReduceTime <= 0) yield return null;
        string format = Language.GetText("GuardCard.UIUniversalCard.ExpireTime");
        yield return Ticker.Show(SelfText, () =>
        {
            int left = GuardCardMgr.Instance.UniversalCardReduceTime;
            return left >= 1 ? StringUtils.Format(format, Utils.SecondToHMS(left)) : null;
        });
        SelfText.Value = "";
    }
}
