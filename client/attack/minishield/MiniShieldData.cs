namespace Tidewarden.Client;

/// <summary>The player's mini shields, as the server last told of them. The limits are the server's to keep.</summary>
public sealed class MiniShieldData
{
    private readonly List<int> _protectedBuildings = [];

    public int Amount { get; private set; }

    public int UsedAmountToday { get; private set; }

    public int TimeLimitDaily { get; private set; }

    /// <summary>How many buildings may carry one at a time.</summary>
    public int InsetAmountLimit { get; private set; }

    public void ParseData(JsonNode? json)
    {
        Amount = json.GetInt("miniShield");
        Global.userData.MiniShield.SetTotal(Amount, json);
        UsedAmountToday = json.GetInt("mini_d_s");
        TimeLimitDaily = json.GetInt("daily_max");
        InsetAmountLimit = json.GetInt("max_protect");
        _protectedBuildings.Clear();
        _protectedBuildings.AddRange(json.GetArray("mini_p").Select(JsonUtils.ToInt));
    }

    /// <param name="building">Its number, from 1.</param>
    public bool IsProtected(int building) => _protectedBuildings.Contains(building);

    /// <param name="building">Its number, from 1.</param>
    public void RemoveShield(int building) => _protectedBuildings.Remove(building);
}
