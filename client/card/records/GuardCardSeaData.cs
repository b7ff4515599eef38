namespace Tidewarden.Client;

/// <summary>The groups that stand together on the page.</summary>
public sealed class GuardCardSeaData(int seaId)
{
    public readonly List<GuardCardGroupData> groupDataList = [];

    public int SeaId => seaId;
    public string Name => Language.GetText("GuardCard.SeaName_" + SeaId);
    public bool IsComplete => groupDataList.TrueForAll(static group => group.IsComplete());
}
