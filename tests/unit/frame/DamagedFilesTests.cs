namespace Tidewarden.UnitTests;

public sealed class DamagedFilesTests : SignedInTest
{
    /// <summary>
    /// The program or the machine stopped as the files were written: they are cut short, or hold nothing. Not so the one that waits for the disk,
    /// which leads back to the island.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(int.MaxValue)]
    public void The_game_starts_with_files_that_were_half_written(int divisor)
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "befriend 2");
        Server("whisper Ahoy");
        Play.Frames(600);
        Application.AnnounceQuit();

        string ofServer = Path.Combine(DataFolder.Path, "server");
        foreach (string file in Directory.GetFiles(DataFolder.Path, "*", SearchOption.AllDirectories))
        {
            if (file.StartsWith(ofServer, StringComparison.Ordinal) || file.EndsWith(".kept", StringComparison.Ordinal)) continue;
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..(int)(new FileInfo(file).Length / divisor)]);
        }

        Play.AllowError("eserialize local record fail").AllowError("The chat records cannot be read").StartClient();
        SignIn();
        Assert.Equal(5, Global.islandData.islandId);
    }
}
