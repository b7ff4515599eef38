namespace Tidewarden.Client;

/// <summary>The head and name of an island's owner, once the player has dug.</summary>
public sealed class StealUser : Component
{
    private const int NameWidth = 6;

    [Bound] public Node crown = null!;
    [Bound] public Node nickBg = null!;
    [Bound] public Node headContainer = null!;

    [Bound] private PlayerInfoUI _playerInfoUI = null!;

    public StealData? data
    {
        get;
        set
        {
            field = value;
            if (value is null) return;
            crown.SetActive(value.cashKing);
            _playerInfoUI.Init(value.PlayerData, NameWidth);
        }
    }

    public void Show()
    {
        Node.SetActive(true);
        NameTagMotion.Open(headContainer, nickBg);
    }

    public void Hide()
    {
        if (Node.Active) NameTagMotion.Close(headContainer, nickBg).OnComplete(HideInternal);
    }

    public void HideInternal() => Node.SetActive(false);
}
