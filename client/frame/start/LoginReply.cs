namespace Tidewarden.Client;

/// <summary>Hands the parts of the login reply to their owners. The order matters: later ones read what earlier ones have parsed.</summary>
internal static class LoginReply
{
    public static void HandOut(JsonObject? reply, GameController controller)
    {
        controller.Take(LoginStep.IslandConfigs);
        Global.userData.Parse(reply);
        GuestDataStoreHelper.CheckAndSaveCurrentUserDataToLocal();
        Global.islandData.Parse(reply);
        controller.Take(LoginStep.ShareReward);
        Global.miniShieldData.ParseData(reply.GetJson("miniProtect"));
        Global.wheelData.Parse(reply.GetJson("zhuanpan"));
        ReportHelper.ParseSwitchInfo(reply);
        controller.Take(LoginStep.InviteData, LoginStep.Union);
        Config.TimeZone = reply.GetInt("timezone", Config.TimeZone);
        Config.InvitableFriendMaxCount = UpToHundreds(reply.GetInt("invite_limit", Config.InvitableFriendMaxCount));
        controller.Take(LoginStep.FunctionUnlocks);
        if (reply.HasKey("guideInfo")) controller.Take(LoginStep.GuideServer);
        controller.Take(LoginStep.FinishedGuides, LoginStep.PushSwitches);
        Global.BindEmail = reply.GetString("bindEmail");
        NewDays.init();
        controller.Take(LoginStep.RepairIsland);
        NativeInterface.RegisterNotify();
        NativeInterface.DisposePush();
        LoginPlatformManager.Instance.AddEventListeners();
        DailyFlag.Instance.Init();
        if (Global.userData.Star.Value <= 0 && reply.GetInt("isNewer") == 1)
            GameManager.Instance.TrackUserRegistration();
        controller.Take(LoginStep.Advertising);
        QuorvelNetworkReporter.Instance.ReportLogin();
    }

    internal static int UpToHundreds(int limit) => limit > 0 && limit % 100 == 0 ? limit : Math.Max(0, limit / 100) * 100 + 100;
}
