namespace Tidewarden.Client;

/// <summary>A union's row in the leaderboard.</summary>
public sealed class LeaderboardUnionItem : Component
{
    [Bound] private RankBadge _rank = null!;
    [Bound] private Image _flag = null!;
    [Bound] private Text _unionName = null!, _valueText = null!;
    [Bound] private Node _starIcon = null!, _unionIcon = null!;

    public void SetData(UnionInfoData data, bool isStar, int rankValue)
    {
        _rank.Show(rankValue);
        _flag.Sprite = Global.GetUnionFlag(data.Flag);
        _unionName.Value = Utils.ShortenNick(data.Name, 6);
        _valueText.Value = StringUtils.Format("{0}", isStar ? data.TotalStars : data.Contribution);
        _starIcon.SetActive(isStar);
        _unionIcon.SetActive(!isStar);
    }
}
