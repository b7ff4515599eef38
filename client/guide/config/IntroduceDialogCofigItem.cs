namespace Tidewarden.Client;

/// <summary>An explanation that hangs below what it explains.</summary>
/// <param name="Context">The key of its text.</param>
public sealed record IntroduceDialogCofigItem(string Context, string AudioName = "", float AudioDelayPlayTime = 0)
{
    /// <summary>The height of its upper edge on the screen.</summary>
    public float DialogPosY { get; private set; }

    public void SetDialogPos(float y) => DialogPosY = y;
}
