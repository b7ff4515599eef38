namespace Tidewarden.Client;

/// <summary>What a step of the tutorial is.</summary>
public enum GuideActionIdType
{
    DataInit = 1, Plot = 2, Animation = 3, GuideBuildBuilding = 4, GuideFixBuilding = 5, GuidePlayWheel = 6, BuildBeAttacked = 7, Reward = 8,
}
