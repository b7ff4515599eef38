namespace Tidewarden.Client;

/// <summary>The little game that the tutorial keeps on the device. It is stored after every step, so an interrupted tutorial goes on.</summary>
public sealed class NoviceGuideLocalData
{
    public const string PrefsKey = PrefsKeys.NewbieGuide;

    private readonly NoviceGuideReplies _replies;
    private readonly JsonNode? _realCKData;
    private readonly JsonNode? _realDestinyData;

    /// <summary>Puts the player, the island and the wheel where the stored game, or a new one, has them.</summary>
    public NoviceGuideLocalData(NoviceGuideData steps, NoviceGuideInitData init, JsonNode? loginJson)
    {
        Data = steps;
        DealHeads([.. loginJson.GetArray("guideInfo").OfType<JsonObject>()]);
        _realDestinyData = loginJson.GetJson("zhuanpan").GetJson("destiny");
        _realCKData = loginJson.GetJson("zhuanpan").GetJson("stealTarget");
        Utils.LoadHeadImage(_realCKData.GetString("fbpic"));
        _replies = new NoviceGuideReplies(this, _realDestinyData?.DeepClone() as JsonObject ?? []);

        LocalData = Load() ?? Create(init);

        // Not the server's step, which may be another: this is the one that fits these coins and this island.
        Guide = LocalData.GetInt("guide");
        UserData player = Global.userData;
        player.Money.Value = LocalData.GetLong("money");
        player.Star.Value = LocalData.GetLong("star");
        player.Energy.Value = LocalData.GetLong("tili");
        IslandData.ParseBuildings(LocalData, isSelf: true);
        Global.wheelData.GuideCashking(LocalData["ckData"]);
        Global.wheelData.GuideDestiny(LocalData["destiny"]);
        SetLightPlanet();
    }

    public static IslandData IslandData => Global.islandData;

    public JsonObject LocalData { get; }

    public NoviceGuideData Data { get; }

    public int Guide
    {
        get => Global.userData.Guide;
        set
        {
            Global.userData.Guide = value;
            if (value >= 1) LocalData["guide"] = value;
        }
    }

    /// <summary>Empty for a field that the form lacks.</summary>
    public static string GetFormField(Form form, string name) => form.Text(name);

    /// <summary>Null for a path that the tutorial does not answer.</summary>
    public JsonObject? GetRespondResultByUrl(string url, Form form) => _replies.Answer(url, form);

    /// <summary>The push of the attack that the current step stages; null at any other step.</summary>
    public JsonObject? GetBetAttackData() => _replies.BeAttacked();

    /// <summary>The reply that takes the player to the next island.</summary>
    public JsonObject GetPassIslandData() => _replies.PassIsland();

    public void SaveToLocal()
    {
        UserPrefs.SetString(PrefsKey, LocalData.ToJsonString());
        UserPrefs.Save();
    }

    /// <summary>Not saved before the next step: a resumed tutorial would repeat this one with its costs already paid.</summary>
    public void SetCurrentStateTypeToLocal(CurrentPositionType position) => LocalData["currentPosition"] = (int)position;

    public void ResetData() => UserPrefs.DeleteKey(PrefsKey);

    /// <summary>Crowns the king of the next raid, with the step's coins; the real one if no raid is left.</summary>
    public void ChangeCkData(NoviceGuideWheelPlayData step)
    {
        if (Data.GetNearWheelStealDataByCurrentStepId(step.StepId) is { HeadInfoList: [_, var head, ..] })
        {
            var king = new JsonObject
            {
                ["money"] = step.ExtraParamNum, ["name"] = head.GetString("name"), ["fbpic"] = head.GetString("fbpic"),
                ["cur_pic"] = head.GetInt("cur_pic"),
            };
            LocalData["ckData"] = king;
            Global.wheelData.GuideCashking(king);
        }
        else
        {
            RestoreCashKing();
        }

        EventCenter.Invoke(EventNames.ChangeCKWithAni, 0.2f);
    }

    public void SetSkipGuideData()
    {
        LocalData["money"] = Global.userData.Money.Value;
        LocalData["tili"] = 0;
        Global.userData.Energy.Value = 0;
        Global.wheelData.GuideDestiny(_realDestinyData);
        if (IslandData.shield <= 0) return;
        LoseShield();
        EventCenter.Invoke(EventNames.ShieldAttacked);
    }

    public void UpdateLocalEngry(int energy)
    {
        long total = Global.userData.Energy.Value + energy;
        Global.userData.Energy.Value = total;
        LocalData["tili"] = total;
    }

    /// <summary>Gives the wheel the level of the player's island.</summary>
    public void SetLightPlanet()
    {
        HandbookMgr.Instance.SetLoginLightPlant(new JsonObject { ["lightPlanet"] = IslandData.islandId });
        Global.wheelData.items = Global.wheelConfigs.GetWheelItems(Global.wheelData.WheelLevel);
        EventCenter.Invoke(EventNames.RefreshWheelItemShow);
    }

    internal void LoseShield() => LocalData["shield"] = IslandData.shield = Math.Max(LocalData.GetInt("shield") - 1, 0);

    internal void RestoreCashKing()
    {
        Global.wheelData.cashKing = Global.wheelData.guideCashking;
        LocalData["ckData"] = _realCKData?.DeepClone();
    }

    private JsonObject? Load() =>
        JsonUtils.ParseJson(UserPrefs.GetString(PrefsKey)) is JsonObject stored && Data.HasStep(stored.GetInt("guide")) ? stored : null;

    private JsonObject Create(NoviceGuideInitData init)
    {
        JsonObject state = init.LocalData;
        state["destiny"] = Data.GetFirstWheelDestinyData() is { } jackpot
            ? new JsonObject { ["type"] = WheelItemType.Energy, ["value"] = jackpot.ExtraParamNum }
            : _realDestinyData?.DeepClone();
        return state;
    }

    // A raid's third player is also the first of the next round.
    private void DealHeads(List<JsonObject> headInfoList)
    {
        foreach (JsonObject head in headInfoList) Utils.LoadHeadImage(head.GetString("fbpic"));
        int cursor = 0;
        foreach (var step in Data.GetAllAttackStealActionId().Select(Data.GetGuideStepDataByID).Cast<NoviceGuideWheelPlayData>())
        {
            bool isRaid = step.Type == WheelItemType.Steal;
            step.HeadInfoList = [.. headInfoList.Skip(cursor).Take(isRaid ? 3 : 1)];
            cursor += isRaid ? 2 : 1;
        }
    }
}
