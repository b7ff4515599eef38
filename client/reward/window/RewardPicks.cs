namespace Tidewarden.Client;

/// <summary>The cards of an optional reward that the player has picked, by their keys.</summary>
internal sealed class RewardPicks(int wanted, IReadOnlyList<RewardCard> cards)
{
    private readonly HashSet<string> _selectRewardPropertyKeySet = [];

    public IReadOnlySet<string> Keys => _selectRewardPropertyKeySet;
    public bool IsFull => _selectRewardPropertyKeySet.Count >= wanted;

    /// <summary>Where only one may be picked, a new pick replaces the old one.</summary>
    public void Toggle(RewardCard card)
    {
        if (card.IsSelected)
        {
            Unpick(card);
            return;
        }

        if (IsFull && wanted == 1)
        {
            foreach (RewardCard other in cards) Unpick(other);
        }

        if (IsFull) return;
        card.SetOnSelected();
        _selectRewardPropertyKeySet.Add(card.PropertyKey);
    }

    private void Unpick(RewardCard card)
    {
        card.SetUnSelected();
        _selectRewardPropertyKeySet.Remove(card.PropertyKey);
    }
}
