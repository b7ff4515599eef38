namespace Tidewarden.Client;

/// <summary>A player's public profile, as lists, cards and head pictures show it.</summary>
public sealed class PlayerBaseData
{
    public const int DefaultHeadFrameId = 1;
    public const int DefaultVipHeadFrameId = 2;

    public PlayerBaseData()
    {
    }

    public PlayerBaseData(int uid, string name, string headUrl)
    {
        Uid = uid;
        Name = name;
        HeadUrl = headUrl;
    }

    public PlayerBaseData(PlayerBaseData other) : this(other.Uid, other.Name, other.HeadUrl)
    {
        RemardNick = other.RemardNick;
        HeadFrameId = other.HeadFrameId;
        HasGender = other.HasGender;
        Sex = other.Sex;
        StarNum = other.StarNum;
        IsInSubscription = other.IsInSubscription;
    }

    public PlayerBaseData(JsonNode? json) => Parse(json);

    public PlayerBaseData(pb.MessageCenterMessageItem item) : this((int)item.Uid, item.Name, "")
    {
        RefreshHeadUrl(item.FbPic, (int)item.CurPic);
        RefreshHeadFrame((int)item.AvatarFrame);
        HasGender = item.Sex != 0;
        if (item.Sex == 1) Sex = SexClassify.Sex.male;
        StarNum = (int)item.Star;
    }

    public PlayerBaseData(pb.userInfoBasic info) : this((int)info.Uid, info.Name, "")
    {
        RefreshHeadUrl(info.Fbpic, info.CurPic);
        RefreshHeadFrame((int)info.AvatarFrame);
        RefreshGender(SexOf(info.Sex));
        StarNum = info.Star;
    }

    public int Uid { get; set; }
    public string Name { get; set; } = "";

    /// <summary>The name that the player gave this friend.</summary>
    public string RemardNick { get; set; } = "";

    /// <summary>A web address, or "head/" and the number of a built-in picture.</summary>
    public string HeadUrl { get; set; } = "";
    public int HeadFrameId { get; set; } = DefaultHeadFrameId;
    public bool HasGender { get; set; } = true;
    public SexClassify.Sex Sex { get; set; } = SexClassify.Sex.female;
    public int StarNum { get; set; }
    public bool IsInSubscription { get; set; }

    /// <summary>What the JSON lacks stays as it is, but for the subscription. A head picture that is set is kept.</summary>
    public void Parse(JsonNode? json)
    {
        Uid = json.GetInt("uid", Uid);
        Name = json.GetString("name", Name);
        RemardNick = json.GetString("nickName", RemardNick);
        if (string.IsNullOrEmpty(HeadUrl))
            RefreshHeadUrl(json.GetString("fbpic"), (json.GetInt("cur_pic") - 1) % Config.HeadCount + 1);
        RefreshHeadFrame(json.GetInt("avatarFrame", HeadFrameId));
        RefreshGender(json.HasKey("sex") ? SexOf(json.GetString("sex")) : Sex);
        StarNum = json.GetInt("star", StarNum);
        IsInSubscription = json.GetInt("isSubscribed") == 1;
    }

    public void RefreshName(string name) => Name = name;

    public void RefreshStarNum(int stars) => StarNum = stars;

    public void RefreshSubscription(bool subscribed) => IsInSubscription = subscribed;

    public void RefreshHeadUrl(string url) => HeadUrl = url;

    /// <summary>Without an address, the built-in picture of that number.</summary>
    public void RefreshHeadUrl(string? url, int headId) =>
        HeadUrl = string.IsNullOrEmpty(url) ? HeadImage.DefaultHeadPrefix + headId : url;

    public void RefreshHeadFrame(int frameId) => HeadFrameId = Math.Max(DefaultHeadFrameId, frameId);

    public void RefreshGender(SexClassify.Sex sex)
    {
        Sex = sex;
        HasGender = true;
    }

    private static SexClassify.Sex SexOf(string letter) => letter == "m" ? SexClassify.Sex.male : SexClassify.Sex.female;
}
