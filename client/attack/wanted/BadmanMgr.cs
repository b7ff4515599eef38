using pb;

namespace Tidewarden.Client;

/// <summary>Places wanted orders.</summary>
public sealed class BadmanMgr : ComponentSingleton<BadmanMgr>
{
    private const int Attempts = 3;

    /// <summary>Whom the next order is for.</summary>
    public WantedBuyParam? wantedBuyParam;

    /// <summary>A routine.</summary>
    public IEnumerator UseWanted()
    {
        if (wantedBuyParam is not { Uid: var uid }) yield break;
        for (int attempt = 0; attempt < Attempts; attempt++)
        {
            HTTPOperation request = HTTP.Submit(URLs.WantedUse, new Form { ["puid"] = uid }, processErrorCodeByDefault: true);
            yield return request;
            UIBadman.canRequest = true;
            JsonNode? reply = request.GetJsonData();
            switch (reply.GetRequestRet())
            {
                case 0:
                    yield return OnPlaced(uid, reply);
                    yield break;
                case (int)ZALT_ERR.ETongjiLessProp:
                    Global.userData.Wanted.Value = 0;
                    TopTip.Show(Language.GetText("UI.BadGuys.tip.noWanted"));
                    UIManager.Instance.CloseWin(WinID.UIWantedUse);
                    yield break;
                case (int)ZALT_ERR.ETongjiHadBeenTongji:
                    Global.userData.Wanted.ReadTotal(reply);
                    EventCenter.Invoke(EventNames.WantedUse, uid);
                    TopTip.Show(Language.GetText("UI.BadGuys.tip.onWanted"));
                    yield break;
            }
        }

        NetUtils.BadNetwork();
    }

    private static IEnumerator OnPlaced(string uid, JsonNode? reply)
    {
        Global.userData.Wanted.ReadTotal(reply);
        RewardMgr.Instance.SyncPropertyByRealValue(reply);
        EventCenter.Invoke(EventNames.WantedUse, uid);
        var message = new QuietMessageParam(ShareType.WantedSend, ShareActive.Share, null, null, showGeneralResultTips: true);
        List<FriendData> friends = FriendMgr.Instance.GetFriendListByType(FriendType.FBandTencent).FindAll(friend => $"{friend.Uid}" != uid);
        string title = Language.GetText("UI.quietMessage.tittle.recallFriend");
        QuietMgr.Instance.ShowQuietFriendList(message, friends, title, Language.GetText("UI.quietMessage.bottomTip.recallFriend"));
        yield return null;
        AudioPlayer.Play("wantedUse.mp3");
    }
}
