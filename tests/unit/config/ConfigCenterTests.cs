using System.Text.Json.Nodes;
using Google.Protobuf;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class ConfigCenterTests : HostTest
{
    private readonly JsonObject _record = [];

    public ConfigCenterTests()
    {
        foreach (string key in ConfigKeys.s_preLoadConfigSet) Publish(key, "1-" + key, []);
    }

    private static ConfigCenterMgr Tables => ConfigCenterMgr.Instance;

    [Fact]
    public void Only_a_table_with_a_new_file_name_is_fetched_again()
    {
        LogIn("record1");
        Publish(ConfigKeys.SceneConfig, "scenes2", Scenes(3));
        Restart();
        LogIn("record2");
        Assert.Equal(["config/record2", "config/scenes2"], Asked);
        Assert.Equal(3, Tables.GetConfig<SceneConfigAry>(ConfigKeys.SceneConfig)!.Ary.Count);
    }

    [Fact]
    public void Tables_on_the_disk_are_read_side_by_side()
    {
        LogIn("record");
        Restart();
        LogIn("record");
        Assert.True(Tables.IsPreLoadSuccess);
        Assert.InRange(Time.Frame, 1, 3);
    }

    [Fact]
    public void A_missing_table_fails_the_preload_after_two_attempts_and_the_next_preload_may_succeed()
    {
        Files.Remove("config/1-Scene.bytes");
        LogIn("record");
        Assert.Equal((false, ConfigKeys.SceneConfig), (Tables.IsPreLoadSuccess, Tables.PreLoadFailConfigKey));
        Assert.Equal([7f, 9f], Network.Requests[^2..].Select(request => request.Timeout));
        Assert.False(File.Exists(DataFolder.PathOf("ConfigCenter/ConfigInfo.bytes")));
        AssertLogged("HTTP 404");

        Files["config/1-Scene.bytes"] = [];
        LogIn("record");
        Assert.True(Tables.IsPreLoadSuccess);
    }

    [Fact]
    public void A_table_whose_file_could_not_be_written_is_not_recorded()
    {
        LogIn("record1");
        string copy = DataFolder.PathOf("ConfigCenter/Scene.bytes");
        File.Delete(copy);
        Directory.CreateDirectory(copy);
        Publish(ConfigKeys.SceneConfig, "scenes2", Scenes(3));
        LogIn("record2");
        Assert.NotEmpty(TakeErrors());

        Directory.Delete(copy);
        File.WriteAllBytes(copy, Scenes(1)); // the old copy, as a full disk would have left it
        Restart();
        LogIn("record2");
        Assert.Equal(3, Tables.GetConfig<SceneConfigAry>(ConfigKeys.SceneConfig)!.Ary.Count);
    }

    [Fact]
    public void A_built_in_copy_serves_only_for_the_file_that_the_built_in_record_names()
    {
        string builtIn = Directory.CreateDirectory(DataFolder.PathOf("built-in")).FullName;
        File.WriteAllBytes(Path.Combine(builtIn, "ConfigInfo.bytes"), ConfigInfo.Serialize(new() { ["Scene.bytes"] = new("scenes1") }));
        File.WriteAllBytes(Path.Combine(builtIn, "scene.bytes"), Scenes(1));
        var store = new ConfigStore(builtIn);
        Assert.Equal("scenes1", store["Scene.bytes"]);
        Assert.Equal(Scenes(1), store.Read("Scene.bytes", "scenes1"));
        Assert.Null(store.Read("Scene.bytes", "scenes2"));
    }

    [Fact]
    public void Callers_share_one_download_of_a_numbered_table_and_an_unknown_key_never_loads()
    {
        Publish("NoviceGuideConf12.bytes", "guide", []);
        Publish("Strange.bytes", "strange", []);
        LogIn("record");
        Assert.Null(Tables.GetConfig<NoviceGuideConfigAry>(ConfigKeys.NoviceGuideConfig, "12"));
        NoviceGuideConfigAry? guide = null;
        Finish(Tables.RequestConfig<NoviceGuideConfigAry>(ConfigKeys.NoviceGuideConfig, "12", table => guide = table));
        Assert.NotNull(guide);
        Assert.Single(Asked, "config/guide");

        bool failed = false;
        Finish(Tables.RequestConfig<object>("Strange.bytes", _ => Assert.Fail(), () => failed = true));
        Assert.True(failed);
        AssertLogged("No server text for configKey : Strange.bytes");
    }

    [Fact]
    public void Settings_have_defaults_until_their_table_comes()
    {
        Assert.Equal(1800, DynamicConfig.GetInt(DynamicConfigKeys.ReloginTime));
        (string Key, string Value)[] rows = [("ReloginTime", ""), ("UpdateTime", "abc"), ("SendEnergyForceShareSwitch", "true")];
        Publish(ConfigKeys.ClientGeneral, "general",
            new ClientGeneralConfigAry { Ary = { rows.Select(row => new ClientGeneralConfig { Key = row.Key, Value = row.Value }) } }.ToByteArray());
        LogIn("record");
        Finish(DynamicConfig.LoadConfig());

        Assert.Equal((0, true), (DynamicConfig.GetInt(DynamicConfigKeys.ReloginTime), DynamicConfig.GetBool(DynamicConfigKeys.ReloginTime)));
        Assert.False(DynamicConfig.GetBool(DynamicConfigKeys.SendEnergyForceShareSwitch));
        Assert.Equal(5, AssetBundleLoader.ProgressTimeout);
        Assert.Equal(0, DynamicConfig.GetInt(DynamicConfigKeys.UpdateTime));
        AssertLogged("Parse int failed. Key: UpdateTime");
    }

    [Fact]
    public void Downloads_beyond_the_disk_space_of_the_settings_go_the_longest_unread_first()
    {
        string[] files = [.. new[] { "old", "read lately", "new" }.Select(DownloadHelper.CachePathOf)];
        foreach (string file in files) FileEx.WriteAllBytes(file, new byte[10]);
        File.SetLastAccessTimeUtc(files[0], DateTime.UtcNow.AddDays(-2));
        File.SetLastWriteTimeUtc(files[1], DateTime.UtcNow.AddDays(-3));

        DynamicConfig.Put(DynamicConfigKeys.MaximumAvailableDiskSpace, "20");
        DynamicConfig.SetupConfig();
        StepUntil(() => !File.Exists(files[0]));
        World.StepFrames(5);
        Assert.Equal(files[1..], files.Where(File.Exists));
    }

    [Fact]
    public void The_lists_of_islands_and_scenes_follow_the_tables_and_a_logout_drops_every_reference()
    {
        Publish(ConfigKeys.SceneConfig, "scenes", Scenes(3));
        LogIn("record");
        Global.userData.maxIslandId = int.MaxValue;
        Global.islandConfigs = IslandsUpTo(12);
        AssetBundleManager.Initialize();
        Assert.Equal(12, Global.userData.maxIslandId);
        Assert.Equal("island_1", AssetBundleManager.GetIslandAsset(0).IslandAssetBundleName);
        Assert.Equal("ui_island_12", AssetBundleManager.GetIslandAsset(40).UIIslandAssetBundleName);
        Assert.Equal("map_aerial_view_theme_new_3", AssetBundleManager.GetSceneAsset(9).MapAerailViewAssetBundleName);

        PublishArchives("island_9");
        Loaded("island_9");
        Loaded("island_9");
        AssetBundleManager.UnInitializeAndUnloadIsland();
        Assert.Equal(0, AssetBundleManager.GetReferencedCount("island_9"));
        Assert.Equal("island_40", AssetBundleManager.GetIslandAsset(40).IslandAssetBundleName);
    }

    private static TotalIslandConfig IslandsUpTo(int last) => new() { MinPlanetConfId = 1, MaxPlanetConfId = last };

    private static byte[] Scenes(int rows) =>
        new SceneConfigAry { Ary = { Enumerable.Range(0, rows).Select(_ => new SceneConfig { SceneId = 7 }) } }.ToByteArray();

    private void Publish(string key, string fileName, byte[] table)
    {
        _record[key] = fileName;
        Files["config/" + fileName] = table;
    }

    private void LogIn(string recordName)
    {
        Files["config/" + recordName] = Utf8(_record.ToJsonString());
        Finish((Tables ?? Make<ConfigCenterMgr>()).InitAndPreLoad(new JsonObject { ["gaeBytes"] = recordName }));
    }
}
