namespace Tidewarden.Client;

/// <summary>The cards' button, which has another name and icon while the player holds a wild card.</summary>
public sealed class NavigationButtonGuardCard : NavigationButtonNormal
{
    /// <summary>The ordinary one, then the wild card's.</summary>
    [Bound] private List<Sprite> _iconList = [];

    protected override void InitOperation()
    {
        base.InitOperation();
        Listeners.On(PropertyUtils.GetPropertyChangeEventName(PropertyNames.UniversalCard), ChangeGuardCardPerform);
    }

    protected override void SetName()
    {
        base.SetName();
        ChangeGuardCardPerform();
    }

    private void ChangeGuardCardPerform()
    {
        bool isWild = Global.userData.UniversalCard.Value > 0;
        Node.Require<Text>("Name").Value = Language.GetText(isWild ? "NavigationName.universalCard" : "NavigationName.guardCard");
        if (_iconList.Count > 1) _icon?.Sprite = _iconList[isWild ? 1 : 0];
    }
}
