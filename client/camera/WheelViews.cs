namespace Tidewarden.Client;

public sealed class CamParamWheel : CamParam
{
    public CamParamWheel() : base(CameraStatus.Wheel) => AnimAfter = new(GameCamera.Wheel, "toWheel");
}

public sealed class CamParamWheelUpgrade : CamParam
{
    public CamParamWheelUpgrade() : base(CameraStatus.Wheel) => AnimAfter = new(GameCamera.Wheel, "upgrade");
}

public sealed class CamParamWheelFrozen : CamParam
{
    public CamParamWheelFrozen() : base(CameraStatus.Seal) => AnimAfter = new(GameCamera.Wheel);
}

public sealed class CamParamSeabed : CamParam
{
    public CamParamSeabed() : base(CameraStatus.Seabed)
    {
        ResetTrigger = ["toWheel"];
        AnimAfter = new(GameCamera.Wheel, "toSeabed");
    }
}

public sealed class CamParamSkin : CamParam
{
    public CamParamSkin() : base(CameraStatus.Skin)
    {
        ResetTrigger = ["toWheel"];
        AnimAfter = new(GameCamera.Wheel, "toSkin");
    }
}
