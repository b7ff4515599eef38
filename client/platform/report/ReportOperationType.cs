namespace Tidewarden.Client;

/// <summary>What led to the action: the player, the game by itself, or a certain button. Features may pass numbers outside the list.</summary>
public enum ReportOperationType
{
    None = 0,
    Active = 1,
    Automatic = 2,
    Passively = 3,
    ClickAdvancedSearchEntrance = 4,
    ClickAdvancedSearch = 5,
    ClickAdvancedSearchedAddFriend = 6,
    AcceptAdvancedSearchedRequest = 7,
    SearchByArea = 8,
    SearchByConstellation = 9,
    SearchByUid = 10,
    AddRecommendFriend = 11,
}
