namespace Tidewarden.Client;

/// <summary>A part of a pop-up that slides by itself. Once it is on its way out, the pop-up lets it go first.</summary>
public interface ISliderPanel
{
    bool visible { get; }

    bool IsLeaving { get; }
}
