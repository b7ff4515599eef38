namespace Tidewarden.Client;

/// <summary>The picture puzzle's screen.</summary>
public static class UIPuzzle
{
    public static IEnumerator Enter() => UIManager.Instance.OpenWin(WinID.UIPuzzleRule);

    /// <summary>A piece has come by a push. Sharing it belongs to the screen, which is not there yet.</summary>
    [PushedReward(PropertyNames.Piece)]
    public static void ShareGetPiece()
    {
    }
}
