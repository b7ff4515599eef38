namespace Tidewarden.Client;

/// <summary>The foot of the friends' list, with the button that sends and claims everything.</summary>
public sealed class UIMyFriendsFootDespose : Component
{
    [Bound] private UIMyFriendsSpins _uiSpins = null!;
    [Bound] private Button _button = null!;

    private int _energy;

    public UIMyFriends? uiMyFriends { get; set; }

    public void Show() => Node.SetActive(true);

    public void Hide() => Node.SetActive(false);

    protected override void Awake()
    {
        _button.Clicked += () =>
        {
            _energy = Global.userData.Energy.ValueInt;
            FriendSendEnergyMgr.Instance.HandleAll(OnHandled);
        };
    }

    private void OnHandled(bool changed)
    {
        if (IsDestroyed) return;
        uiMyFriends?.SpinOnHandleAll();
        _uiSpins.UpdateSpinNotice();
        if (changed) _uiSpins.PlayClaimSpins(Global.userData.Energy.ValueInt - _energy, null);
    }
}
