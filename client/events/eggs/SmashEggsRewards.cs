namespace Tidewarden.Client;

/// <summary>A row of rewards whose first child is copied for more.</summary>
internal static class SmashEggsRewards
{
    public static void Fill(Node row, IReadOnlyList<RewardDetailData> rewards)
    {
        while (row.Children.Count < rewards.Count) row.Children[0].Copy(row);
        for (int i = 0; i < row.Children.Count; i++)
            row.Children[i].Require<RewardPreviewItem>().SetItem(rewards.ElementAtOrDefault(i));
    }
}
