namespace Tidewarden.Client;

/// <summary>The crest and name of a player's union in a row; hidden for a player who has none.</summary>
public sealed class UnionMark : Component
{
    private const int NameWidth = 6;

    [Bound] private Image _flag = null!;
    [Bound] private Text _name = null!;

    public void Show(string unionName, int unionFlag)
    {
        Node.SetActive(unionName != "");
        _name.Value = Utils.ShortenNick(unionName, NameWidth);
        _flag.Sprite = Global.GetUnionFlag(unionFlag);
    }
}
