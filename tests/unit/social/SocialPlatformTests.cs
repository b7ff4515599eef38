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
            if (posted != "") Ask(SocialPaths.Post, new Form { ["link"] = $"{Server.CgiAddress}fbShare/show?type={posted}" });
            AssertCode(code, Client.Post("share/reward", new Form { ["type"] = "passFriend", ["channel"] = "fb" }));
        }
    }

    [Fact]
    public void The_shared_page_escapes_its_query()
    {
        string page = Encoding.UTF8.GetString(Client.Download($"{Server.CgiAddress}fbShare/show?type=%3Cscript%3E&lang=x&uid={Client.Uid}"));
        Assert.Contains("&lt;script&gt;", page);
        Assert.DoesNotContain("<script>", page);
    }

    private void SignInAgain() => AssertCode(ZALT_ERR.Init, Client.SignIn(new Form { ["loginType"] = 1, ["access_token"] = Token }));

    private JsonNode Ask(string path, Form fields, string token = Token)
    {
        fields["access_token"] = token;
        return JsonNode.Parse(Client.Download($"{Server.Address}{path}?{Encoding.UTF8.GetString(fields.Encode())}"))!;
    }
}
