namespace Tidewarden.Client;

/// <summary>All cameras off, for a feature that covers the whole screen.</summary>
public sealed class CamParamDisable : CamParam
{
    public CamParamDisable() : base(CameraStatus.Disable) => PlayLeaf = true;
}

/// <summary>Back to the page that the navigation is on.</summary>
public sealed class CamParamMain : CamParam
{
    public CamParamMain()
    {
        bool onBuildPage = NavigationMgr.Instance?.CurrentPageIndex == (int)NavigationPageIndex.Build;
        FinalStatus = onBuildPage ? CameraStatus.Build : CameraStatus.Wheel;
        PlayLeaf = Global.Camera?.IsAlmostPlayOrIsland != true;
        AnimAfter = onBuildPage ? new(GameCamera.Build, "toIsland") : new(GameCamera.Wheel, "toWheel");
    }
}

public sealed class CamParamBuild : CamParam
{
    public CamParamBuild() : base(CameraStatus.Build) => AnimAfter = new(GameCamera.Build, "toIsland");
}

public sealed class CamParamBrokeProtect : CamParam
{
    public CamParamBrokeProtect() : base(CameraStatus.Build) => AnimAfter = new(GameCamera.Build, "toBrokeProtect");
}

public sealed class CamParamFinishIslandShare : CamParam
{
    public CamParamFinishIslandShare() : base(CameraStatus.FinishIslandShare)
    {
        ResetTrigger = ["toIsland", "findNewIsland"];
        AnimAfter = new(GameCamera.Build, "finishShare");
    }
}

public sealed class CamParamFindNewIsland : CamParam
{
    public CamParamFindNewIsland() : base(CameraStatus.FindNewIsland)
    {
        ResetTrigger = ["toIsland"];
        AnimAfter = new(GameCamera.Build, "findNewIsland");
    }
}

public sealed class CamParamNoviceIslandAppear : CamParam
{
    public CamParamNoviceIslandAppear() : base(CameraStatus.Build) => AnimAfter = new(GameCamera.Build);
}
