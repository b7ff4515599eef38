using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>The whole program, whose first login meets a faulty content host or a full disk.</summary>
public sealed class FaultyLoginTests : IDisposable
{
    private readonly PlaySession _play = new PlaySession().AllowError("");

    public void Dispose() => _play.Dispose();

    [Theory]
    [InlineData("hide 99 cdn/config/Planet-", "Common.LoadConfigFail")]
    [InlineData("garble 99 cdn/i18n/", "Common.I18NDefaultLoadFail")]
    public void The_player_is_told_and_the_next_start_reaches_the_wheel(string fault, string textKey)
    {
        _play.Server.Control.Run(fault);
        _play.StartClient().ChooseGuest();
        _play.Until(() => TopTip.Pending.Any(tip => tip.message == Language.GetText(textKey)), () => $"nobody has said {textKey}");

        _play.Server.Control.Run("mend");
        _play.StartClient().SignIn();
    }

    [Fact]
    public void A_full_disk_keeps_nobody_from_playing()
    {
        _play.StartClient();
        SafeFile.Disk = static (_, _) => throw new IOException("No space left on device");
        _play.SignIn().StartClient().SignIn();
    }
}
