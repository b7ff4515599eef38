using pb;

namespace Tidewarden.Client;

public enum MyScratchCardBuyType
{
    None = -1,
    ScratchCardBuyTypeNormal,
    ScratchCardBuyTypeDiscount,

    /// <summary>The rest of the ticket bar.</summary>
    ScratchCardBuyTypeTicket,

    /// <summary>The multiplier stays for the next card.</summary>
    ScratchCardBuyTypeMultiple,
}

/// <summary>Prices in gems, and what comes for them.</summary>
public sealed class MyScratchCardBuy
{
    public MyScratchCardBuy(ScratchCardBuy prices) => SetPrices(prices);

    public int NormalPrice { get; private set; }
    public int ExchangeTicketPrice { get; private set; }
    public int StayMutiplePrice { get; private set; }
    public int DiscountPrice { get; private set; }
    public int StayMutipleRewardCardsNum { get; private set; }
    public int DefaultBuyNum { get; private set; }

    public void SetPrices(ScratchCardBuy prices)
    {
        NormalPrice = (int)prices.Price;
        ExchangeTicketPrice = (int)prices.ExchangeTicketPrice;
        StayMutiplePrice = (int)prices.RetainMultiplePrice;
        DiscountPrice = (int)prices.DiscountedPrice;
        StayMutipleRewardCardsNum = (int)prices.RetainMultipleRewardCard;
        DefaultBuyNum = (int)prices.DefaultBuyCardNum;
    }
}

/// <summary>What somebody has won lately.</summary>
public sealed class ScratchCardRewardNews(uint uid, string name, CommonRewardItem reward)
{
    public uint Uid { get; } = uid;
    public string Name { get; } = name;
    public RewardDetailData Reward { get; } = new(reward);
}

/// <summary>The player's cards, tickets and offers as the server last told them. It is never replaced.</summary>
public sealed class ScratchCardData
{
    public bool popStayMutiple, showMutiple = true;
    public int mutiple, hasOpendNum, bonusPool;

    public ScratchCardStatus nowStatue { get; internal set; }

    /// <summary>The tickets that a result of the wheel brings at a bet of 1, by its type.</summary>
    public Dictionary<string, int> eventCfg { get; } = [];

    public BuyBtnContent buyBtnContent { get; } = new();

    /// <summary>Null until it has come.</summary>
    public MyScratchCardBuy? PriceConfig { get; private set; }

    public List<ScratchCardRewardNews> scrollItems { get; } = [];
    public ProcessData processData { get; } = new();
    public List<int> luckyNums { get; } = [];
    public IReadOnlyList<ScratchCardPosition> scratchItems { get; private set; } = [];
    public CardTips cardTip { get; } = new();

    /// <summary>What the card that was just finished has paid.</summary>
    public CommonRewardData? rewardItem { get; private set; }

    /// <summary>Without the card that is being scratched.</summary>
    public int RemainCardNum
    {
        get => Global.userData.ScratchCard.ValueInt;
        set
        {
            if (value != RemainCardNum) Global.userData.ScratchCard.Value = value;
        }
    }

    /// <summary>The wheel's type behind the server's name for it; null for an unknown one.</summary>
    public static string? GetWheelEventType(string name) => name switch
    {
        "attack" => WheelItemType.Attack,
        "steal" => WheelItemType.Steal,
        "assist" => WheelItemType.Help,
        "luck" => WheelItemType.Destiny,
        _ => null,
    };

    public void ParseInfo(ScratchCardInfoRsp info)
    {
        hasOpendNum = 0;
        ParseCondition(info.Condition);
        ParseConfig(info.Config);
        bonusPool = (int)info.BonusPool;
        ParseNews(info.Scrolls);
        if (info.Data is { } data)
        {
            mutiple = (int)data.Multiple;
            processData.hasPoints = (int)data.Ticket;
            processData.lastPointsForCollect = processData.hasPoints;
            luckyNums.Clear();
            luckyNums.AddRange((data.Card?.Wins ?? []).Select(number => (int)number));
            RemainCardNum = (int)data.RemainderCard;
            scratchItems = data.Card?.Positions ?? [];
            hasOpendNum = scratchItems.Count(field => field.IsOpen);
        }

        rewardItem = null;
    }

    public void ParseCondition(ScratchCardCondition? condition)
    {
        if (condition is null) return;
        nowStatue = condition.Status;
        processData.showProcess = condition.IsCollectTicket;
        popStayMutiple = condition.IsRetainMultiple;
        buyBtnContent.discountOpend = condition.IsDiscount;
        buyBtnContent.exchangeTicketOpend = condition.IsExchangeTicket;
    }

    public void ParseConfig(ScratchCardCfg? config)
    {
        if (config is null) return;
        if (eventCfg.Count == 0)
        {
            foreach (ScratchCardEventConfigItem source in config.EventCfg)
            {
                if (GetWheelEventType(source.Event) is { } type) eventCfg[type] = (int)source.Ticket;
            }
        }

        processData.targetCardNum = (int)config.TicketCfg.Card;
        processData.needPoints = (int)config.TicketCfg.Ticket;
        if (PriceConfig is not null) PriceConfig.SetPrices(config.Buy);
        else
        {
            PriceConfig = new MyScratchCardBuy(config.Buy);
            showMutiple = config.ShowMultiple;
        }
    }

    public void ParseNews(IEnumerable<ScratchCardWinItem> wins)
    {
        scrollItems.Clear();
        scrollItems.AddRange(wins.Select(win => new ScratchCardRewardNews(win.Uid, win.Name, win.Reward)));
    }

    /// <summary>Only the answer to the last field tells anything.</summary>
    public void ParseOpenRsp(ScratchCardOpenRsp reply)
    {
        if (reply.Condition?.Status != ScratchCardStatus.End) return;
        ParseConfig(reply.Config);
        ParseCondition(reply.Condition);
        rewardItem = reply.RewardData;
    }

    /// <summary>A new batch begins: the open card counts with the others.</summary>
    public void FreshCardTip()
    {
        cardTip.nowNum = RemainCardNum + (nowStatue == ScratchCardStatus.Open ? 1 : 0);
        cardTip.orginCardNum = cardTip.nowNum;
    }

    /// <summary>The offers that the server makes.</summary>
    public sealed class BuyBtnContent
    {
        public bool exchangeTicketOpend, discountOpend;
    }

    /// <summary>The bar of tickets.</summary>
    public sealed class ProcessData
    {
        public int targetCardNum, hasPoints, needPoints;
        public bool showProcess;

        /// <summary>What the bar on the main screen showed last.</summary>
        public int lastPointsForCollect;
    }

    public sealed class CardTips
    {
        public int orginCardNum, nowNum;
    }
}
