namespace Tidewarden.Client;

/// <summary>One of the three rows of <see cref="BeyondFriendPanel"/>.</summary>
public sealed class BeyondFriendRankItem : Component
{
    private const int NameLength = 6;
    private const float MoveSeconds = 0.4f;

    private static readonly Color SelfInk = Color.Bytes(131, 26, 27), OthersInk = Color.Bytes(80, 100, 58);

    [Bound] private Vector2 _selfSize = new(410, 139), _othersSize = new(381, 126), _selfPos = new(-25, 0), _othersPos = new(-52, 0);
    [Bound] private Rect _container = null!;
    [Bound] private PlayerInfoUI _nick = null!;
    [Bound] private Text _rankText = null!;
    [Bound] private Node _upImage = null!, _downImage = null!;
    [Bound] private Image _bg0 = null!, _bg1 = null!;
    [Bound] private Sprite _itemYellowBgSprite = null!, _itemBlueBgSprite = null!;

    private BeyondFriendRankData? _rankData;

    /// <param name="rank">The number that it shows at first; the largest number stands for the row's old rank.</param>
    public void InitData(BeyondFriendRankData? data, int rank)
    {
        if (data is null)
        {
            Debug.Log("BeyondFriendRankItem Data is null");
            return;
        }

        _rankData = data;
        Rect.Size = data.IsSelf ? _selfSize : _othersSize;
        _container.AnchoredPosition = data.IsSelf ? _selfPos : _othersPos;
        _bg0.Sprite = _bg1.Sprite = data.IsSelf ? _itemYellowBgSprite : _itemBlueBgSprite;
        Color ink = data.IsSelf ? SelfInk : OthersInk;
        _nick.normalNameColor = ink;
        _nick.Init(data.BaseData, NameLength);
        foreach (Text number in (Text[])[_nick.starNumText!, _rankText])
            number.Effects = number.Effects with { Outline = true, OutlineColor = ink };
        ShowRank(rank == int.MaxValue ? data.oldRank : rank);
        _rankText.Node.LocalPosition = (data.IsSelf ? _upImage : _downImage).LocalPosition;
    }

    public void SetArrow(bool isUp)
    {
        _upImage.SetActive(isUp);
        _downImage.SetActive(!isUp);
    }

    public void ShowUp(bool isUp)
    {
        Node mark = isUp ? _upImage : _downImage;
        mark.SetActive(true);
        mark.LocalScale = Vector3.Zero;
        mark.ScaleTo(1, MoveSeconds);
    }

    public void DoScale() => Node.MoveLocalXTo(0, MoveSeconds).Eased(Ease.OutBack);

    public void ChangeRank()
    {
        if (_rankData is not null) ShowRank(_rankData.rank);
    }

    public void Resetdata()
    {
        foreach (Node mark in (Node[])[_upImage, _downImage])
        {
            Tween.StopAll(mark);
            mark.LocalScale = Vector3.Zero;
            mark.SetActive(false);
        }

        _rankData = null;
    }

    private void ShowRank(int rank) => _rankText.Value = $"{rank}";
}
