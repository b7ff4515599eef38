using Quorvel;
using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The network statistics, from the record file to the platform service.</summary>
public static class NetStatSteps
{
    [Step("version", "right after start: the program is this version")]
    private static void Version(PlaySession play, string name) => GameSettings.Instance.Version = name;

    [Step("expect-recorded", "a record in the file that the client is writing contains this text")]
    private static void ExpectRecorded(PlaySession play, string rest)
    {
        Expect(play, rest, () =>
        {
            string path = DataFolder.PathOf(NetStatConfig.STORAGE_DIR + NetStatConfig.WRITING_TEMP_FILENAME);
            byte[] file = File.Exists(path) ? File.ReadAllBytes(path) : [];
            return string.Join('\n', RecordFile.Read(file).Select(record => $"{record.Type} {record.Parse()}"));
        });
    }

    [Step("expect-uploaded", "a record that the platform service has contains this text")]
    private static void ExpectUploaded(PlaySession play, string rest) => Expect(play, rest, () => play.Server.Control.Run("netstat 1000"));

    // Files are written and sent every ten seconds, so a look each second is enough.
    private static void Expect(PlaySession play, string text, Func<string> records) => play.Until(
        () => Time.Frame % Time.FrameRate == 0 && records().Replace("\"", "").Contains(text), () => $"there is only:\n{records()}", limit: 60);
}
