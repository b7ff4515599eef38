using pb;

namespace Tidewarden.Client;

public enum GuardCardType { Normal, Gold }

/// <summary>One card of the collection, and what the player has of it.</summary>
public sealed class GuardCardCardData
{
    /// <summary>A card's id is its group's id times this, and its place in it.</summary>
    public const int CardsAGroup = 100;

    private const int NeverKnown = -1;

    private string _picUrl = "";

    /// <param name="config">Null for a card that the table does not have.</param>
    public GuardCardCardData(int groupId, int index, GuardCardItemCfg? config)
    {
        GroupId = groupId;
        Index = index;
        IsNewPrefKey = $"GuardCardIsNew_{groupId}_{index}";
        RecordNumPrefKey = $"GuardCardRecordNum_{groupId}_{index}";
        CardKey = $"GuardCard.Card_{groupId}_{index}";
        if (config is not null)
        {
            StarNum = (int)config.Star;
            UnlockIslandId = (int)config.UnlockPlanet;
            CardType = (GuardCardType)config.Nature;
        }

        TotalNum = RecordedNum;
    }

    public string IsNewPrefKey { get; }

    /// <summary>Under it is stored how many copies the player last knew of.</summary>
    public string RecordNumPrefKey { get; }

    public string CardKey { get; }
    public int GroupId { get; }
    public int Index { get; }
    public int StarNum { get; }

    /// <summary>The island from which it can be found.</summary>
    public int UnlockIslandId { get; }

    public GuardCardType CardType { get; }

    /// <summary>Until the player's data have come, what the device remembers; -1 for nothing.</summary>
    public int TotalNum { get; private set; }

    /// <summary>The copies that friends have given. They can be neither sent on nor exchanged.</summary>
    public int ReceiveNum { get; private set; }

    public bool IsNew { get; private set; }

    /// <summary>It came while the game was not running.</summary>
    public bool IsOfflineNewAdd { get; private set; }

    /// <summary>The stamp of the first message that pushed a copy of the card.</summary>
    internal double FoundAt { get; set; } = double.MaxValue;

    public int Id => GroupId * CardsAGroup + Index;
    public string Name => Language.GetText($"GuardCard.CardName_{GroupId}_{Index}");
    public string PictureUrl => PicUrlNoCgi == "" ? "" : Global.CdnUrl + PicUrlNoCgi;

    /// <summary>Without the content host's root; empty for a card that has no picture.</summary>
    public string PicUrlNoCgi
    {
        get
        {
            if (_picUrl == "" && !string.IsNullOrEmpty(I18NManager.Instance.QueryCdnImageUrl(CardKey)))
                _picUrl = Utils.GetI18NImageUrl(CardKey, LocalisedPictures.Folder);
            return _picUrl;
        }
    }

    public bool IsLocking => Global.islandData.islandId < UnlockIslandId;
    public bool IsGoldCard => CardType > GuardCardType.Normal;
    public bool IsAllReceiveCard => TotalNum > 0 && TotalNum == ReceiveNum;

    /// <summary>Spare copies: one is always kept.</summary>
    public int LeftNum => TotalNum - Math.Max(1, ReceiveNum);

    /// <summary>A gold card that can be sent now.</summary>
    public bool IsExchangeableGoldCard => GuardCardMgr.Instance.IsGoldExchangeCard(Id);

    public bool IsRestrictedSendCardType => IsGoldCard && !IsExchangeableGoldCard;

    public bool IsSendable =>
        !IsRestrictedSendCardType && GuardCardMgr.Instance.IsSendable && !GuardCardMgr.Instance.IsSendLimit
        && TotalNum >= 2 && TotalNum != ReceiveNum;

    private int RecordedNum => UserPrefs.GetInt(RecordNumPrefKey, NeverKnown);

    private bool IsMarkedNew => UserPrefs.GetInt(IsNewPrefKey) == 1;

    private bool IsGroupRewarded => GuardCardMgr.Instance.HasGetReward(GroupId);

    public void InitNum(GuardCardItem item)
    {
        IsOfflineNewAdd = !IsGroupRewarded && TotalNum == 0 && item.Num > 0;
        TotalNum = item.Num;
        ReceiveNum = item.Recv;
        CheckAndSaveCardStatus();
    }

    /// <summary>Notes copies that were won but not shown yet. The window that shows them adds them with <see cref="RefreshNum"/>.</summary>
    public void RefreshRecordBeforeGain(int gainNum)
    {
        UserPrefs.SetInt(RecordNumPrefKey, TotalNum + gainNum);
        IsNew = IsMarkedNew || (TotalNum == 0 && gainNum > 0);
        UserPrefs.SetInt(IsNewPrefKey, IsNew ? 1 : 0);
    }

    public void RefreshNum(int totalNumIncrement, int receiveNumIncrement)
    {
        TotalNum += totalNumIncrement;
        ReceiveNum += receiveNumIncrement;
        EventCenter.Invoke(EventNames.GuardCardNumChange, this);
        GuardCardMgr.Instance.SetupExchangeCardData();
    }

    public void SetHasCheckNew()
    {
        IsNew = false;
        UserPrefs.SetInt(IsNewPrefKey, 0);
    }

    private void CheckAndSaveCardStatus()
    {
        IsNew = !IsGroupRewarded && (IsMarkedNew || (RecordedNum == 0 && TotalNum > 0));
        UserPrefs.SetInt(RecordNumPrefKey, TotalNum);
        UserPrefs.SetInt(IsNewPrefKey, IsNew ? 1 : 0);
    }
}
