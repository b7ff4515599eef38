namespace Tidewarden.Client;

/// <summary>What a subscriber gets, numbered.</summary>
public sealed class UIVipSubscriptionPrivileges : UIWin
{
    [Bound] private Node _privilegesContentTrans = null!;
    [Bound] private Node _descPrefab = null!;

    public static IEnumerator Show() => UIManager.Instance.OpenWin(WinID.UIVipSubscriptionPrivileges);

    protected override void OnAwake()
    {
        foreach ((int index, string text) in Language.GetArray("UIVipSubscriptionPrivileges_desc").Index())
        {
            Node row = _descPrefab.Copy(_privilegesContentTrans);
            row.Require<Text>("Dot/Num").Value = $"{index + 1}";
            row.Require<Text>("Detail").Value = text;
            row.SetActive(true);
        }
    }
}
