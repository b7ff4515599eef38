namespace Tidewarden.Client;

/// <summary>What the tutorial keeps off the screen at first, and brings in piece by piece.</summary>
internal static class NoviceScreen
{
    private const float Zoom = 1.3f;

    /// <summary>Hides the menu until the tutorial's end.</summary>
    public static void HideMenu() => Show(visible: false, UIMainVisible.Type.Menu);

    /// <summary>Hides the navigation bar until the tutorial shows the wheel.</summary>
    public static void HideBar()
    {
        NavigationMgr.Instance.SetForceHideNavigationBar(true);
        UINavigationPage.ShowNaviationBar(isShow: false, needAni: true);
    }

    /// <summary>Shows the island from closer, without counters and building cards, until the tutorial comes to the first building.</summary>
    public static void HideBuilding()
    {
        Show(visible: false, UIMainVisible.Type.Money, UIMainVisible.Type.Star);
        BuildMgr.Instance.SetForceHideBuildPartState(true);
        Global.Camera!.SetScale(GameCamera.Build, Zoom, 0);
        UIBuild.HandleProgressVisibility(visible: false, animate: false);
        UIBuild.HandleBuildPartVisibility(visible: false, animate: false);
    }

    public static void ZoomOut(float seconds) => Global.Camera!.ResetScale(GameCamera.Build, seconds);

    public static void ShowCoinsAndCards()
    {
        Show(visible: true, UIMainVisible.Type.Money);
        BuildMgr.Instance.SetForceHideBuildPartState(false);
        UIBuild.HandleBuildPartVisibility(visible: true, animate: true);
    }

    public static void ShowStars()
    {
        Show(visible: true, UIMainVisible.Type.Star);
        UIBuild.HandleProgressVisibility(visible: true, animate: true);
    }

    public static void ShowBar()
    {
        if (!NavigationMgr.Instance.ForceHideNavitationBar) return;
        NavigationMgr.Instance.SetForceHideNavigationBar(false);
        if (Global.Camera!.IsAlmostPlayOrIsland) UINavigationPage.ShowNaviationBar(isShow: true, needAni: true);
    }

    public static void ShowMenuAndOpenPages()
    {
        EventCenter.Invoke(EventNames.PlayNavigationUnlockAni);
        Show(visible: true, UIMainVisible.Type.Menu);
    }

    /// <summary>Brings back all that is hidden, for a player who skips the tutorial at any step.</summary>
    public static void ShowAll()
    {
        ZoomOut(0.5f);
        ShowCoinsAndCards();
        ShowStars();
        ShowBar();
        ShowMenuAndOpenPages();
        CoroutineProxy.Start(Global.selfIsland!.Show(false));
    }

    private static void Show(bool visible, params List<UIMainVisible.Type> pieces) =>
        EventCenter.Invoke(EventNames.SetUIMainPropVisible, new UIMainVisible.EventParam(pieces, visible));
}
