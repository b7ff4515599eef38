namespace Tidewarden.Client;

/// <summary>A row's place on a board: a medal for the first three, else the number, which is written smaller when it has more digits.</summary>
public sealed class RankBadge : Component
{
    [Bound] private Sprite[] _rankSpriteList = [];
    [Bound] private Image _top3Image = null!;
    [Bound] private Text _rankText = null!;

    public void Show(int rank)
    {
        Sprite? medal = _rankSpriteList.ElementAtOrDefault(rank - 1);
        _top3Image.Node.SetActive(medal is not null);
        _rankText.Node.SetActive(medal is null);
        _top3Image.Sprite = medal;
        _top3Image.SetNativeSize();
        _rankText.Value = $"{rank}";
        _rankText.Size = rank switch
        {
            >= 1 and <= 9 => 45,
            >= 10 and <= 99 => 40,
            _ => 32,
        };
    }
}
