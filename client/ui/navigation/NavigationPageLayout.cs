namespace Tidewarden.Client;

/// <summary>Moves its node onto a page of the main screen as it is made.</summary>
public sealed class NavigationPageLayout : Component
{
    [Bound] public NavigationPageIndex layer = NavigationPageIndex.None;

    protected override void Awake()
    {
        if (Global.Canvas is { } canvas)
            Node.SetParent(NavigationMgr.Instance?.PageChildTransList.ElementAtOrDefault((int)layer).Alive() ?? canvas.Content.Node);
        else if (Global.gameStatus != GameStatus.Login)
            Debug.LogError($"[NavigationPageLayout] The global canvas is missing: game status = {Global.gameStatus}, name = {Node.Name}");
    }

    protected override void Start() => Destroy();
}
