using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>The program's own server gets another port than the last time, as when somebody else plays on the computer.</summary>
public sealed class OtherPortTests
{
    [Fact]
    public void The_next_start_downloads_nothing_anew_and_finds_the_chosen_environment()
    {
        PlayMoment quit;
        int uid;
        using (var first = new PlaySession())
        {
            first.SignIn().ConsoleCommand("@cgi tw-test").ExpectQuit();
            uid = Global.userData.uid;
            quit = first.Keep();
        }

        using PlayMoment moment = quit;
        using var second = new PlaySession(moment: moment);
        List<string> downloads = [];
        second.StartClient();
        Web.Sent += request => downloads.Add(request.Url);
        second.SignIn();
        Assert.Equal(uid, Global.userData.uid);
        Assert.Equal(second.Server.Address + "tw-test", GameSettings.Instance.GetInUseServerHost());
        Assert.DoesNotContain(downloads, url => url.Contains("/cdn/"));
    }
}
