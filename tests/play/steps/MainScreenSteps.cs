using System.Globalization;
using Tidewarden.Client;

namespace Tidewarden.Play;

internal static class MainScreenSteps
{
    [Step("fly-icons", "so many icons of these activities fly from the wheel to their entrances (passMedal 5 starComp 2)")]
    public static PlaySession FlyIcons(this PlaySession play, string rest)
    {
        foreach (string[] pair in rest.Split(' ', StringSplitOptions.RemoveEmptyEntries).Chunk(2))
            WheelCollectionAnimMgr.Instance.Show(
                new WheelCollectionAnimParam(pair[0], hasFinishProgress: false, int.Parse(pair[1], CultureInfo.InvariantCulture)));
        return play.Until(() => WheelCollectionAnimMgr.Instance.IsPlaying, () => "nothing flies");
    }
}
