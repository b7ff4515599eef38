namespace Tidewarden.Client;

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
