namespace Tidewarden.Engine;

/// <summary>
/// Lets presses and clicks through to whatever lies behind it, and takes the drags that nothing there wants. The pointer's camera is
/// then that of the pressed thing, so its drag handler goes by places on the screen.
/// </summary>
public sealed class DragCover : Cover;
