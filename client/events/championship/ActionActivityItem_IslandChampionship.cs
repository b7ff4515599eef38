namespace Tidewarden.Client;

/// <summary>The championship's banner, with the rank of a player who competes.</summary>
[ActivityPanelItem(ActivityName.IslandChampion)]
public sealed class ActionActivityItem_IslandChampionship : ActionActivityItem
{
    protected override void OnItemEnable()
    {
        SetContent();
        Listeners.On(EventNames.IslandChampionStatusChange, SetContent);
    }

    private void SetContent()
    {
        IslandChampionshipMgr manager = IslandChampionshipMgr.Instance;
        _championShipRankGo?.SetActive(manager.ChampionshipStatus == IslandChampionshipStatus.Championing);
        _championShipRankText?.Value = $"{manager.SelfRankIndex}";
    }
}
