namespace Tidewarden.Client;

/// <summary>A spin from the press to the landing: the request, handing its result to the feature that owns it, and the refund.</summary>
internal sealed class WheelSpin(Wheel wheel, Wheel.ResultInfo result)
{
    private const float RefundSeconds = 0.6f;

    private int _charged;
    private long _energyAfterCharge;
    private bool _isShowNoInternet;

    private static UserPropertyData Energy => Global.userData.Energy;

    public void Start()
    {
        _charged = BetData.Multiple;
        wheel.SetPlaying(true);
        wheel.Run(Request());
    }

    private static void EnergyCheck(int energy)
    {
        if (energy == 0) EventCenter.Invoke(EventNames.UpdateNoticeNum);
        SceneSubsidyMgr.Instance.TryTriggerNoEnergyScene();
    }

    private IEnumerator Request()
    {
        double startTime = Time.ExactNow;
        bool handled = false;
        try
        {
            wheel.wheelRotate.Play(RotateFinished);
            _energyAfterCharge = Energy.Value;
            GuideMgr.Instance.InvokeEvent(GuideEvent.WheelRotating, true);
            EventCenter.Invoke(EventNames.ClickWheelButton);
            var form = new Form { ["type"] = 0, ["multiple"] = _charged };
            if (GuideMgr.Instance.IsGuideing) form["guided"] = 1; // some events don't count such a spin
            HTTPOperation request = HTTP.Submit(URLs.Wheel, form);
            yield return request;
            HandleResult(request.GetJsonData());
            handled = true;
        }
        finally
        {
            // Whatever went wrong, the wheel must come to rest: only its landing gives the screen back.
            if (!handled) result.RewardIndex = -1;
            bool isSpecial = result.RewardIndex > 0 && SectorResult.Of(result.RewardType).IsSpecial;
            wheel.wheelRotate.HttpRequestBack(startTime, result.RewardIndex, result.RewardType, isSpecial);
        }
    }

    private void HandleResult(JsonNode? reply)
    {
        int code = reply.GetRequestRet();
        JsonNode? data = reply.GetJson("data");
        result.SetupResult(data);
        if (code == (int)pb.ZALT_ERR.EZhuanpanMultipleInvalid)
        {
            TopTip.Show(Language.GetText("Bet.notUnlock.multiple", BetData.Multiple));
            UIBet.ChangeMultiple(1);
        }

        if (code != 0)
        {
            result.RewardIndex = -1;
            wheel.Run(RequestFailed(data));
        }
        else if (result.RewardIndex < 1 || result.RewardIndex > Wheel.Data.items.Length)
        {
            Debug.LogError("Error rewardIndex:" + result.RewardIndex);
            result.RewardIndex = -1;
        }
        else
        {
            wheel.wheelEffect.Init(result.RewardType);
            ParseData(data);
        }
    }

    private void ParseData(JsonNode? data)
    {
        Wheel.Data.NextEnergyTime = data.GetInt("time", Wheel.Data.NextEnergyTime);
        SectorResult sector = SectorResult.Of(result.RewardType);
        result.IsDataValid = sector.TryRead(new SpinReply(wheel, result, data, _charged));
        if (sector.Statistic is { } statistic) EventCenter.Invoke(EventNames.ActivityStatistic, statistic);
        EnergyCheck(result.LeftEnergy);
        if (!sector.ShowsEnergy(wheel)) Energy.SetTotal(result.LeftEnergy, data);
    }

    private void RotateFinished()
    {
        GuideMgr.Instance.InvokeEvent(GuideEvent.WheelRotating, false);
        if (result.RewardIndex < 1)
        {
            wheel.SetPlaying(false);
            return;
        }

        wheel.wheelEffect.PlayWheelResultEffect(result);
        wheel.Run(RecruitmentMgr.Instance.ParaseEarnings(result.RecruitmentBuffJson, 1.5f));
        EventCenter.Invoke(EventNames.OnWheelRotateFinish, result.RewardType);
    }

    private IEnumerator RequestFailed(JsonNode? data)
    {
        if (_isShowNoInternet) NetUtils.BadNetwork();
        _isShowNoInternet = !_isShowNoInternet;
        yield return EnergyRecover(data, _charged);
    }

    private IEnumerator EnergyRecover(JsonNode? data, int charged)
    {
        yield return Wait.Seconds(RefundSeconds);
        if (data.HasKey("tili"))
        {
            Energy.SetTotal(data.GetInt("tili"), data);
            yield break;
        }

        // A total that has come since the press, with a gift say, knows nothing of the charge: there is nothing to give back on top of it.
        if (Energy.Value != _energyAfterCharge || Energy.AwaitsValue) yield break;
        Energy.Value += charged;
        yield return wheel.wheelEffect.ShowGainEnergyText(charged, 1);
    }
}
