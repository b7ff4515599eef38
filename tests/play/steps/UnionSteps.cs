using System.Globalization;
using Tidewarden.Client;

namespace Tidewarden.Play;

public static class UnionSteps
{
    [Step("expect-union", "the client knows of the player's union just what the server does: position, members, level and contribution")]
    public static PlaySession ExpectUnion(this PlaySession play)
    {
        return play.Until(() => Known() == Real(), () => $"the client knows \"{Known()}\", and the server \"{Real()}\"");

        string Real() => play.Server.Control.Run("union");
        static string Known()
        {
            UnionInfoData union = UnionData.Instance.MyData;
            if (union.UnionId == 0) return "none";
            return string.Create(CultureInfo.InvariantCulture, $"{union.UnionId} \"{union.Name}\" {UnionData.Instance.SelfData.GetMemberType()} ")
                + string.Create(CultureInfo.InvariantCulture, $"{union.CurrentMeberNum} {union.Level} {union.Contribution}");
        }
    }

    [Step("to-union", "presses the union's tab, and waits until the page rests")]
    public static PlaySession ToUnion(this PlaySession play) => play.Click("NavUnion").ExpectPage("Union");
}
