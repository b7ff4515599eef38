using pb;

namespace Tidewarden.Client;

/// <summary>The jackpot's face, and the reward of one hit.</summary>
public class WheelDestinyHandlerBase
{
    public string CurrentTypeOnWheel { get; private set; } = "";
    public long CurrentValueOnWheel { get; private set; }
    public string RewardType { get; private set; } = "";
    public long RewardValue { get; private set; }
    public int RewardMultiple { get; private set; }

    /// <summary>The counter shows the energy that was won only when the effect has come to it.</summary>
    public virtual bool BringsEnergy => RewardType == WheelItemType.Energy;

    /// <summary>The reward is ready to be played.</summary>
    public bool IsInitial { get; private set; }

    public void ParseWheelData(JsonNode? json)
    {
        CurrentTypeOnWheel = json.GetString("type", CurrentTypeOnWheel);
        CurrentValueOnWheel = json.GetLong("value", CurrentValueOnWheel);
        Global.wheelData.GetItemFromType(WheelItemType.Destiny).SetValue(CurrentValueOnWheel);
    }

    public virtual void ParseRewardData(JsonNode? json)
    {
        RewardType = json.GetString("subRewardType");
        RewardValue = json.GetLong("rewardVal");
        RewardMultiple = json.GetInt("multiple");
    }

    public virtual IEnumerator LoadAsset()
    {
        IsInitial = true;
        yield break;
    }

    public virtual void UnloadAsset() => IsInitial = false;

    public virtual IEnumerator PlayReward()
    {
        yield break;
    }
}

/// <summary>A jackpot of coins or energy.</summary>
public sealed class WheelDestinyNormalHandler : WheelDestinyHandlerBase
{
    private const float SecondsBeforeBurst = 0.2f;

    private GameAssetRequest? _request;
    private Node? _effectGO;
    private IWheelDestinyEffectService? _IEffect;

    public override void ParseRewardData(JsonNode? json)
    {
        base.ParseRewardData(json);
        RewardMgr.Instance.GetRewardDisplayInfo(json).ModifyPropertyWithoutShow();
    }

    public override IEnumerator LoadAsset()
    {
        if (RewardType == WheelItemType.Energy)
        {
            yield return _request = GameAssets.LoadAsync<Template>("WheelDestiny/EffectEnergyNew");
            _effectGO = _request?.As<Template>()?.Instantiate(Global.Canvas?.Content.Node);
            _IEffect = _effectGO?.Get<WheelDestinyEffectEnergy>();
        }
        else if (RewardType == WheelItemType.Money) _IEffect = new WheelDestinyEffectMoney();
        else Debug.LogError("No handler for reward type = " + RewardType);

        yield return base.LoadAsset();
    }

    public override void UnloadAsset()
    {
        _effectGO.Alive()?.Destroy();
        _request?.Unload();
        _effectGO = null;
        _request = null;
        base.UnloadAsset();
    }

    public override IEnumerator PlayReward()
    {
        if (_IEffect is null)
        {
            // Also without its effect, the energy must not stay hidden.
            Global.userData.Energy.ResumeValueOnShow();
            yield break;
        }

        if (RewardType == WheelItemType.Energy)
        {
            yield return Wait.Seconds(SecondsBeforeBurst);
            Wheel.Instance?.wheelEffect.HideDestinyEngryIcon();
        }

        yield return _IEffect.PlayEffect();
    }
}

/// <summary>A jackpot that is a card to scratch.</summary>
public sealed class WheelDestinyScratchCardHandler : WheelDestinyHandlerBase
{
    private ScratchCardZhuanpanDestiny _data = new();

    public override bool BringsEnergy => _data.RewardData?.Reward.Any(static prize => prize.Type == PropertyNames.Energy) == true;

    public override void ParseRewardData(JsonNode? json)
    {
        base.ParseRewardData(json);
        _data = ProtocolHelper.Deserialize<ScratchCardZhuanpanDestiny>(Convert.FromBase64String(json.GetString("scratchCard"))) ?? _data;
    }

    public override IEnumerator PlayReward()
    {
        yield return UIScratchCardWheel.OpenCard(_data);
        while (RewardMgr.Instance.IsDisplayingReward) yield return null;

        // Also when the card could not be shown, its energy must not stay hidden.
        if (BringsEnergy) Global.userData.Energy.ResumeValueOnShow();
    }
}
