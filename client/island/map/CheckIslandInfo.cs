namespace Tidewarden.Client;

/// <summary>The wish to look at somebody's island.</summary>
/// <param name="closePanleAction">Closes the windows from which the visit starts.</param>
/// <param name="openPanleAction">Brings them back after it.</param>
public sealed class CheckIslandInfo(Action? closePanleAction, Action? openPanleAction)
{
    /// <summary>The island's owner.</summary>
    public PlayerBaseData BaseData { get; private set; } = new();

    public JumpInfo CheckJumpInfo { get; } = new(closePanleAction, openPanleAction);

    public void ParseBase(UserHeadInfo headInfo) => BaseData = headInfo.BaseData;

    public sealed record JumpInfo(Action? closePanleAction, Action? openPanleAction);
}
