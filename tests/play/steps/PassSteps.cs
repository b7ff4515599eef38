using Tidewarden.Client;

namespace Tidewarden.Play;

public static class PassSteps
{
    [Step("expect-medals", "the client has counted as many medals of the season pass as the server")]
    public static PlaySession ExpectMedals(this PlaySession play) => play.Until(
        () => $"{PassMgr.Instance.Data.TotalExp}" == play.Server.Control.Run("get passMedal"),
        () => $"the client counts {PassMgr.Instance.Data.TotalExp} medals and the server {play.Server.Control.Run("get passMedal")}", 3);
}
