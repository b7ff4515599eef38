namespace Tidewarden.Client;

/// <summary>What the tutorial keeps off the screen at first, and brings in piece by piece.</summary>
internal static class NoviceScreen
{
    private const float Zoom = 1.3f;

    /// <summary>Until the tutorial's end.</summary>
    public static void HideMenu() => Show(false, UIMainVisible.Type.Menu);

    /// <summary>Until the wheel is shown.</summary>
    public static void HideBar()
    {
        NavigationMgr.Instance.SetForceHideNavigationBar(true);
        UINavigationPage.ShowNaviationBar(false, true);
    }

    /// <summary>Until the first building: the island is seen from closer, with nothing around it.</summary>
    public static void HideBuilding()
    {
        Show(false, UIMainVisible.Type.Money, UIMainVisible.Type.Star);
        BuildMgr.Instance.SetForceHideBuildPartState(true);
        Global.Camera!.SetScale(GameCamera.Build, Zoom, 0);
        UIBuild.HandleProgressVisibility(false, false);
        UIBuild.HandleBuildPartVisibility(false, false);
    }

    public static void ZoomOut(float seconds) => Global.Camera!.ResetScale(GameCamera.Build, seconds);

    public static void ShowCoinsAndCards()
    {
        Show(true, UIMainVisible.Type.Money);
        BuildMgr.Instance.SetForceHideBuildPartState(false);
        UIBuild.HandleBuildPartVisibility(true, true);
    }

    public static void ShowStars()
    {
        Show(true, UIMainVisible.Type.Star);
        UIBuild.HandleProgressVisibility(true, true);
    }

    public static void ShowBar()
    {
        if (!NavigationMgr.Instance.ForceHideNavitationBar) return;
        NavigationMgr.Instance.SetForceHideNavigationBar(false);
        if (Global.Camera!.IsAlmostPlayOrIsland) UINavigationPage.ShowNaviationBar(true, true);
    }

    public static void ShowMenuAndOpenPages()
    {
        EventCenter.Invoke(EventNames.PlayNavigationUnlockAni);
        Show(true, UIMainVisible.Type.Menu);
    }

    /// <summary>After a skip, at whatever step.</summary>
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
