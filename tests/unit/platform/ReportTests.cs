using System.Text;
using System.Text.Json.Nodes;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class ReportTests : WorldTest
{
    private const string Player = "7|0|0|3|12|F";

    private readonly ScriptedTransport _web = new(_ => new WebAnswer(200, ""));

    public ReportTests()
    {
        Web.Transport = _web;
        Global.userData.Initialize();
        Global.userData.ParseUserProperty(null);
        Global.userData.uid = 7;
        Global.islandData.islandId = 3;
        Global.userData.Star.Value = 12;
    }

    private static Dictionary<string, (Func<ReportDataBase> Make, string Line)> Records => new()
    {
        ["entrance"] = (() => new EntranceItemReportData(5, 12), "t_click_enter 7|0|0|3|12|1005|12|1"),
        ["chat"] = (() => new ChatReportData(9, 2, 1), "t_chat 7|9|2|1"),
        ["video"] = (() => new AdvertisingReportData(88, 4, "unit", "oops"), "t_advert 7|88|unit|4|oops|0||"),
        ["video that earned"] = (PaidVideo, "t_advert 7|88|unit|3||0.25|group|EUR"),
        ["no video at all"] = (() => new AdvertisingRequestReportData(2, 0, "", 0, null), "t_advert_pull 7|0|2||0|"),
        ["recall"] = (() => Social(ShareType.recall, ReportSocialType.Quiet), $"t_user_shareaction {Player}|0|11|1002|2|2|2|3|a,b"),
        ["recall as a share"] = (() => Social(ShareType.recall, ReportSocialType.Share), $"t_user_shareaction {Player}|0|11|1002|2|2|1|3|"),
        ["other quiet message"] = (() => Social(ShareType.sendHeart, ReportSocialType.Quiet), $"t_user_shareaction {Player}|0|11|1001|2|2|2|3|"),
        ["product"] = (() => Action(record => record.SetProp(Product())), $"t_user_action {Player}|6|17|13|14|12|0|1|1|0|0||x|3001|0"),
        ["super bag"] = (() => Action(
            record => record.SetProp(new GiftBagData("super", "", JsonNode.Parse("""{"modeID":4, "product":{"pid":"bag1.tier99"}}""")))),
            $"t_user_action {Player}|6|17|13|14|199|0|0|1|0|0||x|3001|4"),
        ["bag without a number"] = (() => Action(record => record.SetProp(new GiftBagData("firstPay", "", JsonNode.Parse("""{"giftId":"one"}""")))),
            $"t_user_action {Player}|6|17|13|14|0|0|0|1|0|0||x|3001|0"),
    };

    public static TheoryData<string> RecordNames => [.. Records.Keys];

    private IEnumerable<string[]> Sent =>
        _web.Requests.Select(request => Encoding.UTF8.GetString(Convert.FromBase64String(Form.Decode(request.Body).Text("info"))).Split('|'));

    [Theory]
    [MemberData(nameof(RecordNames))]
    public void A_record_is_its_line(string name)
    {
        ReportHelper.ReportToDataCenter(Records[name].Make());
        string[] fields = Assert.Single(Sent);
        Assert.Equal(Records[name].Line, $"{fields[0]} {string.Join('|', fields[13..])}");
    }

    [Fact]
    public void The_header_has_thirteen_fields_and_the_first_address_is_kept()
    {
        Device.Facts = Device.Facts with { Model = "Box 3,1", System = "Plan", Language = "th" };
        Prefs.SetString(PrefsKeys.DeviceUniqueIdentifierKey, "device");
        Global.userData.SetCountry("vn");
        GameSettings.Instance.Version = "0.9.1";
        GameSettings.Instance.TargetPlatform = GameTargetPlatform.Pre;
        ReportHelper.ReportToDataCenter(new ReportDataBase("t"));
        GameSettings.Instance.TargetPlatform = GameTargetPlatform.Release;
        ReportHelper.ReportToDataCenter(new ReportDataBase("t"));

        Assert.Matches(@"^t\|tide_warden\|\d{8}\|\d+\|Android\|[^|]*\|0\.9\.1\|Box 3\.1/Plan\|device\|0\.0\.0\.0\|1\|th-TH\|vn\|$",
            string.Join('|', Sent.First()));
        Assert.All(_web.Requests, request => Assert.EndsWith("/pre/report", request.Url));
    }

    [Fact]
    public void Modules_that_are_none_stay_out_of_a_form()
    {
        Assert.Equal("module=6", ReportHelper.AddReportField(new ReportModules(ReportPrimaryModuleID.pay), null).ToText());
        Assert.Equal("a=1&module=6&subModule=17&thirdModule=13&extra=x", ReportHelper.AddReportField(Shop, new Form { ["a"] = 1 }).ToText());
    }

    [Fact]
    public void Network_records_leave_slowly_and_a_full_queue_drops_the_oldest()
    {
        NetworkQualityReporter reporter = NetworkQualityReporter.Instance;
        reporter.AddRecord("before the start", 1, NetOperationType.GameRequest, isSuccess: true);
        reporter.Start();
        for (int i = 0; i < 203; i++) reporter.AddRecord($"u{i}", 0.2345f, NetOperationType.GameRequest, i % 2 == 0);
        reporter.AddRecord("https://graph.facebook.com/1/picture", 1, NetOperationType.CDNRequest, isSuccess: false);
        World.StepSeconds(31);
        Assert.Equal(["7|1|u3|234|0", "7|1|u4|234|1"], Sent.Select(fields => string.Join('|', fields[13..])));
    }

    private static ReportModules Shop => new(ReportPrimaryModuleID.pay, ReportSecondaryModuleID.shop, ReportTernaryModuleID.Shop, "x");

    private static ShopListItem Product() => new() { reward = new RewardDisplayInfo("money", 500).commonRewardData };

    private static ReportOptionalData Action(Action<ReportOptionalData> fill)
    {
        var record = new ReportOptionalData(ReportAction.ClickPay, ReportOperationType.Active, Shop, ReportPartnerType.OFFICLE);
        fill(record);
        return record;
    }

    private static AdvertisingReportData PaidVideo()
    {
        var revenue = new ADRevenueData { AdGroupName = "group", PublisherRevenue = 0.25f, Currency = "EUR" };
        var record = new AdvertisingReportData(88, (int)AdvertisingReportStep.WatchComplete, "unit", "", revenue);
        revenue.Reset();
        return record;
    }

    private static PlatformSocialReportData Social(ShareType type, ReportSocialType socialType)
    {
        var record = new PlatformSocialReportData(type, socialType, ShareActive.CallBack);
        record.SetResult(SocialDestination.Friend, SocialResult.Success, new PlatformSocialResult(PlatformSocialResultFlag.Succ, ["a", "b"]));
        return record;
    }
}
