using System.Text;
using System.Text.Json.Nodes;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class SocialPlatformTests : ServerTest
{
    private const string Token = "ada's token";

    public SocialPlatformTests()
    {
        Client.Post("game/bind/", new Form { ["loginType"] = 1, ["access_token"] = Token });
        SignInAgain();
    }

    private JsonNode[] Friends => [.. Client.Post("userfriend/field/")["data"]!.AsObject().Select(friend => friend.Value!)];

    [Fact]
    public void An_account_gets_its_friends_once_and_the_lapsed_stay_away()
    {
        Control("people-pace 1", "advance 480h");
        SignInAgain();
        long weekAgo = new DateTimeOffset(Now).ToUnixTimeSeconds() - 7 * 86_400;
        JsonNode[] onPlatform = [.. Friends.Where(friend => (string?)friend["siteuid"] != "")];
        Assert.Equal((12, 5), (onPlatform.Length, onPlatform.Count(friend => (long)friend["lasttime"]! < weekAgo)));
        Assert.Equal(60, Ask(SocialPaths.People, new Form { ["filters"] = SocialPaths.NonUsers })["people"]!.AsArray().Count);
    }

    [Theory]
    [InlineData("FRIEND", "", Token, null)]
    [InlineData("a1,a2", SocialPaths.NonUsers, Token, null)]
    [InlineData("FRIEND", SocialPaths.NonUsers, Token, SocialPaths.Stranger)]
    [InlineData("FRIEND,p999999", "", Token, SocialPaths.Stranger)]
    [InlineData("", "", Token, SocialPaths.Stranger)]
    [InlineData("FRIEND", "", "another token", SocialPaths.SignedOut)]
    public void A_request_goes_only_to_people_whom_the_caller_knows(string to, string filters, string token, string? error)
    {
        var request = new Form { ["to"] = to.Replace("FRIEND", (string)Friends[0]["siteuid"]!), ["filters"] = filters };
        Assert.Equal(error, (string?)Ask(SocialPaths.Request, request, token)["error"]);
        Assert.Equal(error is null, Server.Control.Run("social-sent") != "");
    }

    [Fact]
    public void A_share_pays_once_for_each_post_of_its_type_up_to_the_days_limit()
    {
        (string Posted, ZALT_ERR Code)[] claims =
        [
            ("StealCK", ZALT_ERR.ERewardHasBeen), ("BeyondFriend", ZALT_ERR.Init), ("", ZALT_ERR.ERewardHasBeen), ("BeyondFriend", ZALT_ERR.Init),
            ("BeyondFriend", ZALT_ERR.EShareActionTimeMax),
        ];
        foreach ((string posted, ZALT_ERR code) in claims)
        {
            Client.Post("report/share", new Form { ["type"] = 6, ["subType"] = 22, ["subTypeSrc"] = 3 });
            if (posted != "")
                Ask(SocialPaths.Post, new Form { ["link"] = $"{Server.CgiAddress}fbShare/show?type={posted}" });
            AssertCode(code, Client.Post("share/reward", new Form { ["type"] = "passFriend", ["channel"] = "fb" }));
        }
    }

    [Fact]
    public void The_shared_page_escapes_its_query()
    {
        string page = Encoding.UTF8.GetString(Client.Download($"{Server.CgiAddress}fbShare/show?type=GuardCard&cardName=%3Cscript%3E&lang=x"));
        Assert.Contains("&lt;script&gt;", page);
        Assert.DoesNotContain("<script>", page);
    }

    [Fact]
    public void A_post_names_the_card_that_it_asks_for()
    {
        string link = $"{Server.CgiAddress}fbShare/show?type=GuardCard&lang=English&cardName=Red%20crab";
        Assert.Equal("Have you seen \"Red crab\"?", (string?)Ask(SocialPaths.Preview, new Form { ["link"] = link, ["to"] = "" })["title"]);
    }

    [Fact]
    public void An_invitation_pays_once_with_the_right_sign_three_times_a_day()
    {
        AssertCode(ZALT_ERR.ERewardHasBeen, ClaimSent("group"));
        for (int sent = 1; sent <= 4; sent++)
        {
            Invite("a1");
            AssertCode(ZALT_ERR.EInviteActionSign, ClaimSent("group", "another word"));
            AssertCode(ZALT_ERR.ERewardHasBeen, ClaimSent("moment"));
            JsonObject reply = ClaimSent("group");
            AssertCode(sent <= 3 ? ZALT_ERR.Init : ZALT_ERR.EInviteActionOverLimitOrFinished, reply);
            Assert.Equal(Math.Min(sent, 3), (int)reply["group"]!);
            if (sent <= 3) AssertCode(ZALT_ERR.ERewardHasBeen, ClaimSent("group"));
        }
    }

    [Fact]
    public void The_first_joins_within_three_minutes_and_two_a_day_at_most()
    {
        Invite(string.Join(',', Enumerable.Range(1, 60).Select(number => $"a{number}")));
        Control("advance 3m");
        Assert.InRange(Joined(), 1, 2);
        Control("advance 5h");
        Assert.Equal(2, Joined());
        Control("advance 24h");
        Assert.InRange(Joined(), 3, 4);
        Assert.Equal(60 - Joined(), Ask(SocialPaths.People, new Form { ["filters"] = SocialPaths.NonUsers })["people"]!.AsArray().Count);

        int Joined() => Friends.Count(friend => (string?)friend["frdSrc"] == "11");
    }

    [Fact]
    public void A_step_pays_once_and_the_last_of_a_page_brings_the_next()
    {
        AssertCode(ZALT_ERR.EInviteFriendEmpty, Claim(1));
        Control("somebody-joins 6");
        foreach (int step in (int[])[5, 1, 2, 3]) Assert.Null(Claim(step)["list"]);
        AssertCode(ZALT_ERR.EInviteActionRewardFinished, Claim(5));
        JsonNode next = Claim(4)["list"]!;
        Assert.Equal([1, 0, 0, 0, 0], next["data"]!.AsArray().Select(step => (int)step!["info"]!["status"]!));
        AssertCode(ZALT_ERR.EInviteActionRewardParam, Claim(1));
        AssertCode(ZALT_ERR.Init, Claim(1, (int)next["page"]!));

        JsonObject Claim(int step, int page = 0) => Client.Post("action/reward/", new Form { ["id"] = "invite", ["step"] = step, ["page"] = page });
    }

    private void Invite(string ids) => Ask(SocialPaths.Request, new Form { ["to"] = ids, ["filters"] = SocialPaths.NonUsers });

    private JsonObject ClaimSent(string way, string word = ServerDefaults.InviteSignWord) =>
        Client.Post("userinvite/sendReward", new Form { ["sign"] = Utils.StringToMD5("77" + word), ["type"] = 77, ["inviteType"] = way });

    private void SignInAgain() => AssertCode(ZALT_ERR.Init, Client.SignIn(new Form { ["loginType"] = 1, ["access_token"] = Token }));

    private JsonNode Ask(string path, Form fields, string token = Token)
    {
        fields["access_token"] = token;
        return JsonNode.Parse(Client.Download($"{Server.Address}{path}?{Encoding.UTF8.GetString(fields.Encode())}"))!;
    }
}
