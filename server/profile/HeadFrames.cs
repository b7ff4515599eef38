namespace Tidewarden.Server;

/// <summary>
/// The frames around heads. Some come with an island, some with a deed, one with the subscription; any can be given as the prize
/// "avatarFrame".
/// </summary>
internal sealed class HeadFrames : Feature, IPrizeKind, IListener<IslandReached>
{
    public const int Usual = 1, Subscribers = 2;

    private const int DecoratedPercent = 60, EventFramePercent = 35;

    public string PrizeKey => "avatarFrame";

    private IReadOnlyList<Row> Rows => Tables.Rows<Row>("HeadFrames");

    public Prize Give(Player player, Prize prize)
    {
        if (Rows.All(row => row.Id != prize.SubKey)) throw new ArgumentException($"There is no frame {prize.SubKey}.");
        player.State<FrameState>().Won.Add(prize.SubKey);
        return prize;
    }

    public void On(IslandReached news)
    {
        if (Rows.FirstOrDefault(row => row.Island == news.Player.Island.Id) is { } row)
            Rewards.Push(news.Player, new Prize(PrizeKey, 1, row.Id));
    }

    /// <summary>The frame of a deed, for who does not have it yet.</summary>
    public IEnumerable<Prize> Due(Player player, string deed) =>
        player.IsMadeUp ? [] : Rows.Where(row => row.Deed == deed && !Owns(player, row)).Select(row => new Prize(PrizeKey, 1, row.Id));

    /// <summary>Gives the frame of a deed beside whatever else the deed brings.</summary>
    public void Honour(Player player, string deed)
    {
        if (Due(player, deed).ToArray() is { Length: > 0 } frame) Rewards.Push(player, frame);
    }

    [Rpc(CMD.AvatarFrameListReq)]
    public Reply List(Player player, AvatarFrameListReq request)
    {
        int worn = player.Card().FrameAt(Clock.Now);
        return Ok(new AvatarFrameListRsp
        {
            Config =
            {
                Rows.Select(row => new AvatarFrameConfigItem
                {
                    AvatarID = row.Id,
                    StarNumColor = row.StarColor,
                    OnlineSec = Clock.Parse(row.ListedFrom ?? "") - Clock.Now ?? -1,
                    Stat = row.Id == worn ? AvatarFrameStat.Using
                        : Owns(player, row) ? AvatarFrameStat.Owned
                        : AvatarFrameStat.Locked,
                }),
            },
        });
    }

    [Rpc(CMD.UserInfoModifyReq)]
    public Reply Wear(Player player, UserInfoModifyReq request)
    {
        if (request.Type != UserInfoModifyType.UserInfoModifyAvatar) return Refuse(ZALT_ERR.EParamVerify);
        if (Rows.FirstOrDefault(row => row.Id == request.NewFrame) is not { } frame || !Owns(player, frame))
            return Refuse(ZALT_ERR.EAvatarNotOwn);
        player.HeadFrame = frame.Id;
        return Ok(new UserInfoModifyRsp());
    }

    [Seed("headFrames")]
    public void Decorate(Player player, Dice dice)
    {
        if (!player.IsMadeUp || !dice.Percent(DecoratedPercent)) return;
        if (dice.Percent(EventFramePercent))
            player.State<FrameState>().Won.Add(dice.Pick([.. Rows.Where(row => row is { Island: 0, Id: > Subscribers })]).Id);
        player.HeadFrame = Rows.Last(row => Owns(player, row)).Id;
    }

    private bool Owns(Player player, Row frame) => frame.Id switch
    {
        Usual => true,
        Subscribers => player.VipUntil > Clock.Now,
        _ => (frame.Island > 0 && frame.Island <= player.Island.Id) || player.State<FrameState>().Won.Contains(frame.Id),
    };

    private sealed record Row(int Id, int Island, string? Deed, string StarColor, string? ListedFrom);

    [Saved("headFrames")]
    private sealed class FrameState
    {
        public SortedSet<int> Won { get; } = [];
    }
}
