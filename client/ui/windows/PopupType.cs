namespace Tidewarden.Client;

/// <summary>How a panel comes and goes.</summary>
public enum PopupType { None, Slider, Fade, Drop, Scale }
