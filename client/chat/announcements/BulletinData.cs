using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One picture bulletin. They are ordered by how often they have popped up today, then by their rank.</summary>
public sealed class BulletinData
{
    private readonly int _oprIndex;
    private readonly long _remainTimestamp;
    private bool _picShowAble;

    public BulletinData(JsonNode? json)
    {
        ActivityId = json.GetString("action");
        ButtonText = json.GetString("button");
        Description = json.GetString("desc");
        NeedPopTimes = json.GetInt("prompts");
        JumpType = json.GetInt("special");
        _oprIndex = json.GetInt("rank");
        _remainTimestamp = NewDays.LocalTimeStamp + json.GetLong("remainTime");
        ImageUrl = Utils.GetCdnImageUrl(json.GetString("pic"), LocalisedPictures.Folder);
        HasPopTimes = PopCounts.Read(PopCountKey, Today);
    }

    public string ActivityId { get; }
    public string ButtonText { get; }
    public string Description { get; }
    public string ImageUrl { get; }

    /// <summary>How often a day it may pop up by itself, and how often it has today.</summary>
    public int NeedPopTimes { get; }
    public int HasPopTimes { get; private set; }

    /// <summary>0 or less: the button leads to the activity.</summary>
    public int JumpType { get; }

    public bool IsActivity => ActivityId != "";

    public int RemainTime => int.CreateSaturating(_remainTimestamp - NewDays.LocalTimeStamp);

    public bool ShowAble => _picShowAble && RemainTime > 0;

    public ActivityData ActData =>
        ActivityCenterMgr.Instance.IsDataBack ? ActivityCenterMgr.Instance.GetActDataByID(ActivityId) : new ActivityData(ActivityId);

    private static string Today => Clock.LocalNow.ToString("d", CultureInfo.CurrentCulture);

    private string Rank => _oprIndex.ToString(CultureInfo.InvariantCulture);

    private string PopCountKey => PrefsKeys.BulletinPopCountPrefix + Rank;

    public int CompareTo(BulletinData other) => (HasPopTimes, _oprIndex).CompareTo((other.HasPopTimes, other._oprIndex));

    public bool ActivityShowAble() => !IsActivity || ActData.IsActive;

    public bool BtnShowAble() => JumpType > 0 || (IsActivity && ActData.IsActive);

    /// <summary>The callback gets null after a failure.</summary>
    public Routine LoadImage(Action<Texture?> callback)
    {
        return DownloadHelper.DownloadTexture(ImageUrl, texture =>
        {
            _picShowAble |= texture is not null;
            callback(texture);
        });
    }

    public void AddHasPopTimesToday()
    {
        HasPopTimes++;
        UserPrefs.SetString(PopCountKey, $"{Today}|{HasPopTimes}");
    }

    public string GetActivityRemainTime() => Language.GetText("Activity.Tips.CountDown", Utils.GetTimeStringFullHMS(Math.Max(0, RemainTime)));

    public void EnterActivity() =>
        CoroutineProxy.Start(JumpType > 0 ? JumpInfoHelper.Jump((JumpType)JumpType) : ActData.OnEntranceClick(ActivityPosition.Bulletin));

    public void ReportToDataCenter(ReportAction action, ReportOperationType operationType) =>
        ReportHelper.ReportActivity(ReportSecondaryModuleID.BulletinPicture, action, operationType, Rank);
}

[ActivityRecord(ActivityName.BulletinPicture)]
public sealed class ActDataBulletinPicture : ActivityData
{
    public ActDataBulletinPicture(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.BulletinPicture, ReportEntranceClickModuleID.BulletinPicture);

    public override bool IsShowAble() => !IsUnReachIslandLimit && !HasRunOut && BulletinPictureMgr.Instance.NeedShow();
}
