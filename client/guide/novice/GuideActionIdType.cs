namespace Tidewarden.Client;

/// <summary>What a step of the tutorial is.</summary>
public enum GuideActionIdType
{
    DataInit = 1, Plot = 2, Animation = 3, GuideBuildBuilding = 4, GuideFixBuilding = 5, GuidePlayWheel = 6, BuildBeAttacked = 7, Reward = 8,
}

public enum GuideAnimationType { WheelShow = 1, PassIsland = 2, Wheel2Build = 3, Build2Wheel = 4 }

/// <summary>The page on which an interrupted tutorial goes on.</summary>
public enum CurrentPositionType { Wheel = 1, Island = 2 }

/// <summary>A figure's mood with its voice, as a plot entry names them.</summary>
public enum PlotRoleAudioGroupType
{
    OmarWeakCough = 1, OmarWeakNormal, OmarWeakNormal1, OmarWeakNormal2, OmarHappyNoraml1, OmarPowerfulNormal1, OmarPowerfulNormal2,
    OmarPowerfulHappy, OmarPowerfulWow, OmarAfraidWow, OmarAngry, OmarSkill, LuaCry, LuaSturdy,
}
