using pb;

namespace Tidewarden.Client;

/// <summary>A withdrawal that the player has applied for, and whether they have shared its payment.</summary>
public sealed class EarningOnlineApplyData(EarningOnlineApplyInfo info, bool shared)
{
    private bool _shared = shared;

    public EarningOnlineApplyData() : this(new EarningOnlineApplyInfo(), shared: false)
    {
    }

    public EarningOnlineApplyInfo Info => info;

    public int ApplyID => info.ApplyID;

    public EarningOnlineAuditStatus AuditStatus
    {
        get => info.AuditStatus;
        set => info.AuditStatus = value;
    }

    /// <summary>Paid, and not shared yet.</summary>
    public bool CanShare
    {
        get => !_shared && AuditStatus == EarningOnlineAuditStatus.Success;
        set => _shared = !value;
    }

    /// <summary>The text of that key with the local date and time of the stamp in it.</summary>
    internal static string TimeText(string key, long stamp) =>
        Language.GetText(key, LanguageController.GetDateText(NewDays.Convert2LocalDateTime(stamp)));
}

/// <summary>An application that the forms fill in and send.</summary>
public sealed class EarningOnlineApplyClientReq(int applyType, long num, int stage, int applyId)
{
    /// <summary>The apply types: a tier, once more after a refusal, a prize of the wheel.</summary>
    public const int Tier = 0, Again = 1, WheelPrize = 2;

    public readonly EarningOnlineApplyRpcReq webReq = new() { ApplyType = applyType, ApplyID = applyId, Stage = stage };

    /// <summary>In the country's currency.</summary>
    public readonly long applyNum = num;
}

/// <summary>A line of the conversation with the customer service.</summary>
public readonly record struct EarningOnlineFeedbackMsg(EarningOnlineFeedbackMsg.Type type, string content)
{
    public EarningOnlineFeedbackMsg(JsonNode? json) : this(json.GetInt("type") == 0 ? Type.Player : Type.Server, json.GetString("content"))
    {
    }

    public enum Type
    {
        Player,
        Server,

        /// <summary>For a line that the window itself puts in. There is none today.</summary>
        FakeServer,
    }
}
