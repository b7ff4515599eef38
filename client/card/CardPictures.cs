namespace Tidewarden.Client;

/// <summary>Fetches the pictures of cards and groups, which lie on the content host one by one.</summary>
internal sealed class CardPictures(GuardCardMgr cards)
{
    /// <summary>A routine: one after the other, once the groups are known.</summary>
    public IEnumerator DownloadGroupIcons()
    {
        while (!cards.IsDataBack) yield return null;
        foreach (GuardCardGroupData group in cards.cardGroupDataDict.Values.Where(static group => group.IsUnlock).ToArray())
            yield return Download(group.IconUrl);
    }

    /// <summary>A routine: the pictures of the cards that the player owns.</summary>
    public IEnumerator DownloadOwned(GuardCardGroupData group)
    {
        foreach (GuardCardCardData card in group.cardList)
        {
            if (card.TotalNum > 0) yield return Download(card.PictureUrl);
        }
    }

    public void StartDownload(List<RewardDetailData> rewards)
    {
        foreach (RewardDetailData reward in rewards)
        {
            if (reward.PropertyKey == PropertyNames.GuardCard) CoroutineProxy.Start(Download(cards.GetCardData(reward.SubKey).PictureUrl));
        }
    }

    public IEnumerator Download(string url)
    {
        if (!DownloadHelper.IsHasCacheUrl(url)) yield return DownloadHelper.DownloadTexture(url, null);
    }

    /// <summary>A routine with the loading sign: until the picture is there, or the time is over.</summary>
    public IEnumerator WaitFor(GuardCardCardData card, float maxWaitSecond)
    {
        string url = card.PictureUrl;
        if (DownloadHelper.IsHasCacheUrl(url)) yield break;
        double end = Time.ExactNow + maxWaitSecond;
        yield return GameStateUtils.ActiveLoadingUntil(() => Time.Reached(end) || DownloadHelper.IsHasCacheUrl(url));
    }

    /// <summary>Queues all pictures for the downloads in the background, which take the most urgent first.</summary>
    public void QueueAll()
    {
        foreach (GuardCardGroupData group in cards.cardGroupDataDict.Values)
        {
            Queue(group.Id, PreDownloadMgr.BusinessType.GuardCardGroupIcon, group.IconUrl);
            foreach (GuardCardCardData card in group.cardList)
                Queue(card.Id, PreDownloadMgr.BusinessType.GuardCardTexture, card.PictureUrl);
        }
    }

    private static void Queue(int id, PreDownloadMgr.BusinessType type, string url) =>
        PreDownloadMgr.Instance?.Insert(new PreDownloadMgr.UnitermInfo_CdnImage(id, type, url));
}
