namespace Tidewarden.Client;

/// <summary>The cards of one row.</summary>
public sealed record GuardCardExchangeCardItemContainerData(IReadOnlyList<GuardCardCardData> cardData);

/// <summary>A row of two cards, of each of which the player chooses copies.</summary>
public sealed class GuardCardExchangeCardItemContainer : Component
{
    [Bound] private List<GuardCardExchangeCardItem> _items = [];

    public void SetItem(GuardCardExchangeCardItemContainerData data, Action<GuardCardCardData, bool> onChange, Dictionary<int, int> chosen)
    {
        for (int i = 0; i < _items.Count; i++)
        {
            _items[i].Node.SetActive(i < data.cardData.Count);
            if (i < data.cardData.Count) _items[i].SetItem(data.cardData[i], onChange, chosen);
        }
    }
}
