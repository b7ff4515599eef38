namespace Tidewarden.Engine;

/// <summary>How a motion gathers and loses speed. In files the names are written as <c>out-back</c>.</summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,

    /// <summary>To the end, back to the start, and to the end again.</summary>
    Flash,
    InFlash, OutFlash, InOutFlash,

    /// <summary>Stays at the start and jumps when the time is up.</summary>
    Step,
}
