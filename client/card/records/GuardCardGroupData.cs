using pb;

namespace Tidewarden.Client;

/// <summary>A set of cards with a prize for all of them.</summary>
public sealed class GuardCardGroupData
{
    public readonly RewardData completeReward = new();

    /// <summary>In the order of their places.</summary>
    public readonly List<GuardCardCardData> cardList;

    private readonly GuardCardNewConfig _config;

    public GuardCardGroupData(GuardCardNewConfig config)
    {
        _config = config;
        completeReward.Parse(config.Reward);
        cardList = [.. config.Card.Select((card, index) => new GuardCardCardData((int)config.GroupId, index, card))];
    }

    public int Id => (int)_config.GroupId;
    public int UnlockIslandId => (int)_config.UnlockPlanet;
    public int SeaId => (int)_config.SetId;
    public bool IsUnlock => Global.islandData.islandId >= UnlockIslandId;
    public string Name => Language.GetText($"GuardCard.GroupName_{Id}");
    public string IconUrl => LocalisedPictures.UrlOf($"GuardCard.Group_{Id}");

    public bool IsComplete() => GetLackCardNum() == 0;

    public int GetLackCardNum() => cardList.Count(static card => card.TotalNum < 1);

    public int GetHasOwnCardNum() => cardList.Count(static card => card.TotalNum > 0);

    public bool HasAnyNewCard() => cardList.Exists(static card => card.IsNew);

    public bool HasGoldExchangeCard() => cardList.Exists(static card => card.IsExchangeableGoldCard);

    public string GetProgressText() =>
        !IsUnlock ? Language.GetText("GuardCard.Tips.ProgressLocked")
        : IsComplete() ? Language.GetText("GuardCard.Tips.ProgressComplete")
        : $"{GetHasOwnCardNum()}/{cardList.Count}";

    public float GetProgressValue() => cardList.Count == 0 ? 1 : (float)GetHasOwnCardNum() / cardList.Count;

    public void SetHasCheckNew() => cardList.ForEach(static card => card.SetHasCheckNew());
}
