namespace Tidewarden.Client;

/// <summary>Keeps the books of the open pop-ups.</summary>
public sealed class PopupMgr : ComponentSingleton<PopupMgr>
{
    public bool PopupActive { get; internal set; }
}
