using Request = Tidewarden.Client.GiftBagMgr.SceneGiftBagParam;

namespace Tidewarden.Client;

/// <summary>Offers one gift bag at most when the game starts: the first of four kinds that has a reason.</summary>
public static class SceneGiftBagCheck
{
    extension(GameGeneralMiniLogicMgr manager)
    {
        public void CheckSceneGiftBagEntrance(JsonNode? payPackageJson)
        {
            StartNews.Queue(Offer, static () => ActivityCenterMgr.Instance.IsDataBack && TaskPredicate.IsWheelQuiet());

            IEnumerator Offer()
            {
                bool isDone = false;
                manager.CheckGiftBag(BagsAtStart(payPackageJson), () => isDone = true);

                // A bag that has come waits for the wheel's view; what else is queued must not wait with it.
                while (!isDone && TaskPredicate.CameraAtPlay()) yield return null;
            }
        }

        /// <summary>Tries them in their order until one is offered.</summary>
        public void CheckGiftBag(List<Request> paramList, Action finishCallBack)
        {
            if (paramList is not [var first, .. var rest])
            {
                finishCallBack();
                return;
            }

            first.callBack = offered => manager.CheckGiftBag(offered ? [] : rest, finishCallBack);
            GiftBagMgr.Instance.TryTriggerSceneGiftBag(first);
        }
    }

    internal static List<Request> BagsAtStart(JsonNode? payPackageJson) =>
    [
        new(GiftBagType.Tongjiling, showLoading: false, CameraStatus.None),
        new(GiftBagType.Destory, showLoading: false, CameraStatus.Wheel) { obj = payPackageJson.GetInt("bkLevel") },
        new(GiftBagType.Pic, showLoading: false, CameraStatus.Wheel),
        new(GiftBagType.Slingshot, showLoading: false, CameraStatus.Wheel),
    ];

    [StartTask(StartStep.SceneGiftBagEntrance)]
    private static void AtGameStart(JsonNode? reply) => GameGeneralMiniLogicMgr.Instance.CheckSceneGiftBagEntrance(reply);
}
