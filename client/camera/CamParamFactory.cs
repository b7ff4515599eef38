namespace Tidewarden.Client;

public static class CamParamFactory
{
    public static CamParam Create(CameraStatus status, object? obj = null) => status switch
    {
        CameraStatus.Disable => new CamParamDisable(),
        CameraStatus.Main => new CamParamMain(),
        CameraStatus.Build => new CamParamBuild(),
        CameraStatus.BrokeProtect => new CamParamBrokeProtect(),
        CameraStatus.FinishIslandShare => new CamParamFinishIslandShare(),
        CameraStatus.FindNewIsland => new CamParamFindNewIsland(),
        CameraStatus.NoviceIslandAppear => new CamParamNoviceIslandAppear(),
        CameraStatus.Wheel => new CamParamWheel(),
        CameraStatus.WheelUpgrade => new CamParamWheelUpgrade(),
        CameraStatus.Seal => new CamParamWheelFrozen(),
        CameraStatus.Seabed => new CamParamSeabed(),
        CameraStatus.Skin => new CamParamSkin(),
        CameraStatus.AttackPrepare => new CamParamAttackPrepare(),
        CameraStatus.AttackTarget => new CamParamAttackTarget(),
        CameraStatus.StealPrepare => new CamParamStealPrepare(),
        CameraStatus.StealTarget => new CamParamStealTarget(obj as int? ?? 0),
        CameraStatus.Help => new CamParamHelp(),
        CameraStatus.SavingPot => new CamParamSavingPot(),
        CameraStatus.CheckIsland => new CamParamCheckIsland(),
        _ => new CamParam(status),
    };
}
