using System.Text;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class DungeonDataTests : SignedInTest
{
    /// <summary>Replies and pushes come in any order, and the monster never recovers.</summary>
    [Fact]
    public void What_a_push_has_overtaken_changes_nothing_but_the_shells()
    {
        SignIn("guides-seen all");
        var data = new DungeonData();
        data.ParseCreateBattle(Json("{'data':{'dungeon_id':'7-1','hp':1000,'remain_hp':1000,'remain_time':60,'remain_attack':20}}"));

        data.ParseAttackData(Attack(hp: 900, shells: 19));
        data.ParseAttackData(Attack(hp: 950, shells: 18));
        Assert.Equal(900, data.joinRemainHp);
        Assert.Equal(18, data.shellNum);
        Assert.Equal(100, data.damage);

        // In the hall only the own monster counts.
        foreach ((string id, int hp) in (ReadOnlySpan<(string, int)>)[("7-1", 700), ("7-1", 800), ("8-1", 10)])
            data.ParseWebsocket(Json($"{{'type':'attack','dungeon_id':'{id}','ramain_hp':{hp},'damage':1}}"));
        Assert.Equal((700, 900), (data.remainHp, data.joinRemainHp));

        System.Text.Json.Nodes.JsonObject Attack(int hp, int shells) => Json(
            $"{{'data':{{'hp':1000,'remain_hp':{hp},'remain_attack':{shells},'player_list':[{{'uid':{Global.userData.uid},'name':'me','damage':{1000 - hp}}}]}}}}");
    }

    [Fact]
    public void A_visit_to_a_friends_battle_leaves_the_own_monster_its_time()
    {
        SignIn();
        var data = new DungeonData();
        data.ParseCreateBattle(Json("{'data':{'dungeon_id':'7-1', 'remain_time':3600}}"));
        data.ParseJoinBattle(8, Json("{'data':{'dungeon_id':'8-1', 'remain_time':60}}"));
        Assert.Equal((3600, 60), (data.selfBossRemainTime, data.joinBattleRemainTime));
        data.ParseJoinBattle(Global.userData.uid, Json("{'data':{'dungeon_id':'7-1', 'remain_time':1800}}"));
        Assert.Equal((1800, 1800), (data.selfBossRemainTime, data.joinBattleRemainTime));
    }

    [Fact]
    public void The_row_of_a_friends_battle_tells_the_right_time_also_when_it_is_scrolled_to_late()
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all", "befriend 1", "monster-friend running");
        Play.CloseGreetings().ToCove().Click("Rules/Friends").Expect("UIDungeonFriendList/Running");
        var battle = new DungeonFriendsInfo(Json("{'remain_time':3600}"), 0);
        Play.Seconds(60);
        Node time = NodeSearch.Find("UIDungeonFriendList/Running/Time")!;
        time.GetAbove<UIDungeonFriendItem>()!.SetData(battle, static (_, _) => { });
        Assert.StartsWith("00:5", time.GetBelow<Text>()!.Value);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_shell_that_lands_as_the_player_leaves_neither_beats_the_monster_nor_takes_its_health_away(bool isInBattle)
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all", "befriend 4", "monster-friend running");
        Play.CloseGreetings().ToCove();
        if (isInBattle) Play.Click("Rules/Friends").Click("UIDungeonFriendList/Running/Join").ExpectBattle();
        else Play.Click("Bottom/Summon").Click("LargeBtn").ExpectBattle().Click("Panel/Exit").ExpectHall();
        DungeonSceneManager scene = DungeonSceneManager.Instance!;
        Server("monster-shot 1");
        Play.Until(IsShellInTheAir, () => "nobody shoots").Seconds(0.5).Click("Panel/Exit");
        Assert.True(IsShellInTheAir());
        Play.Until(() => !IsShellInTheAir(), () => "the shell does not land").Frames(3);
        Assert.Equal((BossStatus.Fly, true, true), (scene.BossCtrl.CurrentStatus, scene.BossHp.Node.ActiveInTree, Global.Camera!.Cloud.Visible));

        bool IsShellInTheAir() => scene.Node.AllActiveBelow<DungeonShellPath>().Any();
    }

    /// <summary>The cove comes from the server, and the games of a family are updated one by one.</summary>
    [Theory]
    [InlineData("Dungeon", """<NextYear/>""", true)]
    [InlineData("Dungeon", """<use kit="next/year"/>""", false)]
    [InlineData("UI_DungeonMain", """<node nextYear="1"/>""", true)]
    [InlineData("UI_DungeonMain", """<use kit="next/year"/>""", false)]
    public void A_game_older_than_the_cove_shows_what_it_knows_or_comes_back(string template, string news, bool opens)
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all");
        string name = DungeonSceneManager.SceneRootPath + template;
        string text = File.ReadAllText(Path.Combine(ContentFolders.Repository, "content", "templates", name + ".xml"))
            .Replace("</template>", news + "</template>");
        Archives.Replace(name, Encoding.UTF8.GetBytes(text), Template.Parse(name, text, Archives.Source));

        Play.AllowError("next/year").AllowError("NextYear").AllowError("nextYear").CloseGreetings().SetOut(JumpType.Dungeon);
        if (opens) Play.ExpectHall();
        else Play.Seconds(5).ExpectWheelFree();
    }

    [Fact]
    public void Another_window_that_takes_the_focus_fires_no_cannon()
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all");
        Play.CloseGreetings().ToCove().Click("Bottom/Summon").Click("LargeBtn").ExpectBattle();
        int shells = DungeonMgr.Instance.Data!.shellNum;
        Play.Press("Cannon/Touch").Seconds(0.4).LoseFocus().Seconds(2).ExpectBattle();
        Assert.Equal(shells, DungeonMgr.Instance.Data.shellNum);

        // A hand that is not quite steady fires all the same.
        Play.Press("Cannon/Touch").Seconds(0.4).PressAt(Input.PointerPosition.X + 15, Input.PointerPosition.Y + 15).Release().Seconds(1);
        Assert.Equal(shells - 1, DungeonMgr.Instance.Data.shellNum);
    }

    [Fact]
    public void A_monster_that_falls_while_the_hall_is_loading_is_seen_to_fall()
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all", "befriend 4", "set summon 3");
        Play.CloseGreetings().ToCove().Click("Bottom/Summon").Click("LargeBtn").ExpectBattle().Key(Key.Escape).Seconds(2).ExpectWheelFree();
        Server("monster hp 30");
        DungeonMgr mgr = DungeonMgr.Instance;
        DungeonData? last = mgr.Data;
        Play.SetOut(JumpType.Dungeon).Until(() => mgr.Data != last && mgr.Data!.HasSummon, () => "the server has not answered");
        Assert.True(mgr.IsStage(DungeonStage.OutOfDungeon));
        Server("monster-shot 9");
        Play.ExpectWindow(WinID.UIDungeonReward);
    }

    [Fact]
    public void Each_battle_keeps_its_result_until_it_is_claimed()
    {
        SignIn();
        var data = new DungeonData();
        foreach (string id in (string[])["7-1", "8-2"])
            data.ParseWebsocket(Json($"{{'type':'over','dungeon_id':'{id}','status':1,'damage':300,'rank':1,'reward':{{'money':50}}}}"));

        // Neither monster was on the screen.
        Assert.True(data.hasReward);
        data.SelectResultOf("7-1");
        Assert.Equal("7-1", data.LastRewardInfo?.Id);
        data.ForgetResultOf("7-1");
        Assert.Null(data.LastRewardInfo);
        data.SelectResultOf("7-1");
        Assert.Null(data.LastRewardInfo);
        data.SelectResultOf("8-2");
        Assert.True(data.LastRewardInfo?.IsBossDeafeat);
    }
}
