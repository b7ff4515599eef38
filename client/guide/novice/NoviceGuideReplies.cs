namespace Tidewarden.Client;

/// <summary>The tutorial's answers, in the shape of the server's, so that wheel, rounds and buildings need not know who gives them.</summary>
/// <param name="_realDestinyData">The jackpot of the login, which the tutorial's own are made from.</param>
internal sealed class NoviceGuideReplies(NoviceGuideLocalData game, JsonObject _realDestinyData)
{
    private const string Rival = "king of island";
    private const int RaidIslands = 3, KingsPlace = 1;
    private const double Whole = 1, Damaged = 0.5;

    /// <summary>An island looks the same whenever it is asked for.</summary>
    private readonly Dictionary<int, JsonObject> _revengeIslands = [];

    private static IslandData Island => Global.islandData;

    private static long Coins => Global.userData.Money.Value;

    private static long Energy => Global.userData.Energy.Value;

    private JsonObject State => game.LocalData;

    private NoviceGuideStepData Step => game.Data.GetGuideStepDataByID(game.Guide);

    public JsonObject? Answer(string url, Form form)
    {
        switch (url)
        {
            case URLs.BuyBuilding or URLs.RepairBuilding:
                return Building();
            case URLs.GetIsland:
                return IslandOf(StringUtils.NumberOrZero(NoviceGuideLocalData.GetFormField(form, "puid")));
            case URLs.Wheel or URLs.AttackRequest or URLs.StealRequest when Step is not NoviceGuideWheelPlayData:
                return Refusal();
            case URLs.Wheel:
                return Spin((NoviceGuideWheelPlayData)Step);
            case URLs.AttackRequest:
                return Shot((NoviceGuideWheelPlayData)Step);
            case URLs.StealRequest:
                return Raid((NoviceGuideWheelPlayData)Step, StringUtils.NumberOrZero(NoviceGuideLocalData.GetFormField(form, "id")));
            default:
                Debug.LogError("Invalid guide reqeust: " + url);
                return null;
        }
    }

    public JsonObject? BeAttacked()
    {
        if (Step is not NoviceGuideBeAttackedData step) return null;
        game.LoseShield();
        int slot = step.AttackBuildingNo + 1;
        JsonArray buildings = Buildings();
        if (buildings.ElementAtOrDefault(slot) is { } hit)
        {
            hit["hp"] = Damaged;
            hit["st"] = (int)IslandBuildingStatus.Damaged;
        }

        State["building"] = buildings.DeepClone();

        // The shell lands where "id" says, so that is the number of the building which is damaged.
        return new JsonObject
        {
            ["result"] = "damage", ["id"] = slot + 1, ["name"] = Rival, ["fbpic"] = HeadImage.NoviceGuideEnemy,
            ["planet"] = Planet(Island.islandId, Global.userData.Star.Value - 1, buildings),
        };
    }

    public JsonObject PassIsland()
    {
        JsonArray buildings = [.. Island.buildingDataList.Select(static _ => Building(0, Whole, IslandBuildingStatus.Undamage))];
        State["cur_planet"] = Island.islandId + 1;
        State["building"] = buildings.DeepClone();
        JsonObject planet = Planet(Island.islandId + 1, Island.TotalLevelToBuild * Island.islandId, buildings);
        return new JsonObject { ["ret"] = 0, ["data"] = new JsonObject { ["planet"] = planet } };
    }

    private static JsonObject Refusal() => new() { ["ret"] = (int)pb.ZALT_ERR.EParamVerify };

    private static JsonObject Planet(int islandId, long stars, JsonArray buildings) =>
        new() { ["cur_planet"] = islandId, ["star"] = stars, ["building"] = buildings };

    private static JsonObject Building(int level, double hp, IslandBuildingStatus status) =>
        new() { ["lv"] = level, ["hp"] = hp, ["st"] = (int)status };

    private static JsonArray Buildings() => [.. Island.buildingDataList.Select(static it => Building(it.level, it.hp, it.Status))];

    /// <param name="islandId">Below 1 for the first or the second, by chance.</param>
    private static JsonObject CreatePlanetData(int islandId = 0)
    {
        int[] levels = [.. Island.buildingDataList.Select(static _ => Chance.Results.Range(1, 5))];
        JsonArray buildings = [.. levels.Select(static level => Building(level, Whole, IslandBuildingStatus.Undamage))];
        return Planet(islandId < 1 ? Chance.Results.Range(1, 3) : islandId, levels.Sum(), buildings);
    }

    private JsonObject FireTarget(NoviceGuideWheelPlayData step)
    {
        JsonObject? head = step.HeadInfoList.ElementAtOrDefault(0);
        JsonObject planet = CreatePlanetData();
        var target = new JsonObject
        {
            ["uid"] = head.GetInt("uid"), ["name"] = head.GetString("name"), ["fbpic"] = head.GetString("fbpic"),
            ["cur_pic"] = head.GetInt("cur_pic"), ["planet"] = planet, ["star"] = planet.GetLong("star"),
        };
        if (!NoviceGuideMgr.IsRevenge(step.ExtraParamId)) return target;
        int uid = Chance.Results.Range(10_000, 99_999);
        var rival = new JsonObject
        {
            ["uid"] = uid, ["name"] = Rival, ["fbpic"] = HeadImage.NoviceGuideEnemy, ["star"] = IslandOf(uid)["planet"].GetLong("star"),
            ["attack"] = 1,
        };
        target["revenge"] = new JsonObject { ["list"] = new JsonArray(rival) };
        return target;
    }

    private JsonObject Spin(NoviceGuideWheelPlayData step)
    {
        var data = new JsonObject { ["rewardId"] = step.RewardId, ["rewardType"] = step.Type };

        void Set(string key, long value)
        {
            State[key] = value;
            data[key] = value;
        }

        Set("tili", Energy);
        switch (step.Type)
        {
            case WheelItemType.Money:
                Set("money", Coins + Global.wheelData.GetItemFromId(step.RewardId).value);
                break;
            case WheelItemType.Shield:
                data["preShield"] = Island.shield;
                Set("shield", Island.shield + 1);
                break;
            case WheelItemType.Attack:
                data["fireTarget"] = FireTarget(step);
                break;
            case WheelItemType.Steal:
                JsonArray islands = [.. Enumerable.Range(1, RaidIslands).Select(id => new JsonObject { ["planet"] = CreatePlanetData(id) })];
                data["stealTarget"] = islands;
                break;
            case WheelItemType.Destiny:
                string face = WheelDestinyMgr.Instance.GetCurrentTypeOnWheel();
                data["rewardVal"] = step.ExtraParamNum;
                data["subRewardType"] = face;
                data["multiple"] = 1;
                data["destiny"] = NextJackpot(step).DeepClone();
                State["destiny"] = _realDestinyData.DeepClone();
                if (face == WheelItemType.Energy) Set("tili", Energy + step.ExtraParamNum);
                else Set("money", Coins + step.ExtraParamNum);
                break;
        }

        return new JsonObject { ["ret"] = 0, ["data"] = data };
    }

    private JsonObject NextJackpot(NoviceGuideWheelPlayData step)
    {
        if (!step.HasExtraParam || step == game.Data.GetFirstWheelDestinyData()) return _realDestinyData;
        _realDestinyData["value"] = step.ExtraParamNum;
        _realDestinyData["type"] = step.ExtraParamId == 1 ? WheelItemType.Money : WheelItemType.Energy;
        return _realDestinyData;
    }

    /// <summary>The client has built and paid already, so this only agrees.</summary>
    private JsonObject Building()
    {
        long stars = Island.TotalLevelToBuild * (Island.islandId - 1) + Island.buildingDataList.Sum(static building => building.level);
        State["star"] = stars;
        State["building"] = Buildings();
        State["money"] = Coins;
        return new JsonObject { ["ret"] = 0, ["planet"] = Planet(Island.islandId, stars, Buildings()), ["money"] = Coins };
    }

    private JsonObject Shot(NoviceGuideWheelPlayData step)
    {
        bool hit = NoviceGuideMgr.IsAttackBuilding(step.ExtraParamId);
        long total = Coins + step.ExtraParamNum;
        State["money"] = total;
        return new JsonObject
        {
            ["ret"] = 0, ["hp"] = hit ? Damaged : Whole, ["shield"] = hit ? 0 : 1, ["addMoney"] = step.ExtraParamNum, ["money"] = total,
        };
    }

    /// <summary>Whichever island the player picks, the owner whom the step means is moved there.</summary>
    private JsonObject Raid(NoviceGuideWheelPlayData step, int picked)
    {
        if (picked is < 0 or >= RaidIslands) return Refusal();
        StealCashKingInfo? king = Global.wheelData.cashKing;
        IEnumerable<JsonObject?> heads = Enumerable.Range(0, RaidIslands).Select(step.HeadInfoList.ElementAtOrDefault);
        JsonObject[] owners = [.. heads.Select(static head => head?.DeepClone().AsObject() ?? [])];
        foreach (JsonObject owner in owners)
            owner["money"] = Math.Max(0, (king?.Money ?? 0) / 2 - Chance.Results.Range(11_032, 90_999));
        JsonObject crowned = owners[KingsPlace];
        crowned["name"] = king?.PlayerData?.Name;
        crowned["fbpic"] = king?.PlayerData?.HeadUrl;
        crowned["money"] = king?.Money;
        crowned["king"] = true;

        bool findsKing = step.ExtraParamId == 1;
        int meant = findsKing ? KingsPlace : 0;
        (owners[picked], owners[meant]) = (owners[meant], owners[picked]);
        if (!findsKing) owners[picked]["money"] = step.ExtraParamNum;
        if (game.Data.IsActionFinalShow(step.StepId, WheelItemType.Steal))
        {
            game.RestoreCashKing();
            EventCenter.Invoke(EventNames.CashKingChange, false);
        }

        long gain = owners[picked].GetLong("money");
        State["money"] = Coins + gain;
        var data = new JsonObject { ["stealInfo"] = new JsonArray(owners), ["king"] = findsKing, ["addMoney"] = gain };
        return new JsonObject { ["ret"] = 0, ["money"] = Coins + gain, ["data"] = data };
    }

    private JsonObject IslandOf(int uid)
    {
        if (_revengeIslands.TryGetValue(uid, out JsonObject? known)) return known;
        var island = new JsonObject { ["ret"] = 0, ["planet"] = CreatePlanetData() };
        _revengeIslands[uid] = island;
        return island;
    }
}
