using pb;

namespace Tidewarden.Client;

/// <summary>Carries out the links that open the game: "SCHEME://takebonus?code=..&amp;sign=.." and the return of a payment page.</summary>
public sealed class DeepLinkMgr : PlainSingleton<DeepLinkMgr>
{
    /// <summary>The key that names the gateway of a payment's return.</summary>
    private const string channelStr = "iktype";

    private readonly Listeners _listeners = new();

    public void Init() => _listeners.On<string>(EventNames.NewIntentLink, OnNewIntentLink);

    /// <summary>A routine: carries out the link with which the program was started.</summary>
    public IEnumerator CheckDeepLink()
    {
        string launchData = GetLaunchData();
        Debug.Log("CheckDeepLink, launchData=", launchData);
        if (launchData != "") yield return ExecDeepLink(launchData);
    }

    /// <summary>Empty on an iPhone, which hands every link to its bridge.</summary>
    public string GetLaunchData()
    {
        if (!Utils.IsAndroid) Debug.Log("[DeepLink] There is no activity to ask for the launch link");
        return AndroidNative.Ask(static side => side.getLaunchUrlData(), "");
    }

    /// <summary>A routine. Nothing in the link is decoded, and one that makes no sense is ignored.</summary>
    public IEnumerator ExecDeepLink(string launchData)
    {
        Debug.Log("DeepLinkUrl, launchData=", launchData);
        if (launchData.Split("://") is not [_, var rest]) yield break;

        string[] pieces = rest.Split('?');
        Dictionary<string, string> query = [];
        string[] pairs = pieces.Length > 1 ? pieces[1].Split('&') : [];
        foreach (string pair in pairs)
        {
            if (pair.Split('=') is [var key, var value]) query[key] = value;
        }

        if (pieces[0] == "takebonus") yield return ExecTakeBonusAction(query);
        else if (pieces[0] == "localpay") LocalPayBack(query);
    }

    private static IEnumerator ExecTakeBonusAction(Dictionary<string, string> queryDic)
    {
        Debug.Log("[DeepLink]:takebonus");
        foreach ((string key, string value) in queryDic)
            Debug.LogFormat("ExecDeepLink:debug param data:{0}={1}", key, value);
        yield return SendCodeCheckReq(queryDic);
    }

    private static IEnumerator SendCodeCheckReq(Dictionary<string, string> queryDic)
    {
        if (!queryDic.TryGetValue("code", out string? code) || !queryDic.TryGetValue("sign", out string? sign))
        {
            Debug.LogError("SendCodeCheckReq:Invalid param");
            yield break;
        }

        HTTPOperation request = HTTP.Submit(URLs.CodeCheck, new Form { ["code"] = code, ["sign"] = sign });
        yield return GameStateUtils.ActiveLoadingUntil(request);
        JsonObject? reply = request.GetJsonData();
        int ret = reply.GetRequestRet();
        if (ret == 0)
        {
            yield return RewardMgr.Instance.GetRewardDisplayInfo(reply.GetJson("data"))
                .SetBottomText(Language.GetText("UI.FbLinkReward.GetRewardTip"))
                .MultipleWithBox(Language.GetText("UI.FbLinkReward.GetRewardTitle"))
                .Display()
                .WaitForComplete();
        }
        else if ((ZALT_ERR)ret == ZALT_ERR.EFblinkRepeatReward)
        {
            yield return Explain(Language.GetText("UI.FbLinkReward.RepeatReward"));
        }
        else if ((ZALT_ERR)ret == ZALT_ERR.EFblinkCodeExpired)
        {
            yield return Explain(Language.GetText("UI.FbLinkReward.RewardExpired"));
        }
        else
        {
            TopTip.Show(ErrorCodeHelper.GetErrorMessage(ret, useDefaultWhenNotFound: true)!);
        }
    }

    private static IEnumerator Explain(string why) => UIConfirmOptionNoRole.Show(why, Language.GetText("UI.FbLinkReward.CantGetRewardTitle"));

    // The wallet's page comes back this way only when it has not been paid.
    private static void LocalPayBack(Dictionary<string, string> queryDic)
    {
        bool isFromWallet = queryDic.GetValueOrDefault(channelStr)?.ToUpperInvariant() == "MOL"
            && PayController.IsPayingLocally(queryDic.GetValueOrDefault("order", ""))
            && PayController.PayChannel?.ChannelType == PayController.ChannelType.TrueWallet;
        if (!isFromWallet) return;

        if (!queryDic.TryGetValue("status", out string? status))
        {
            PayController.StopPay(PayController.ResultType.Fail, null);
        }
        else if (status == "600")
        {
            PayController.StopPay(PayController.ResultType.NotSufficient, null);
        }
        else
        {
            PayController.StopPay(PayController.ResultType.Fail, queryDic.GetValueOrDefault("detail", ""));
        }
    }

    private void OnNewIntentLink(string link)
    {
        if (link != "") CoroutineProxy.Start(WaitForExecDeepLink(link));
    }

    private IEnumerator WaitForExecDeepLink(string url)
    {
        while (GuideMgr.Instance.IsGuideing) yield return null;
        yield return ExecDeepLink(url);
    }
}
