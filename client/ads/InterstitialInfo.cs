namespace Tidewarden.Client;

/// <summary>The player as "screenAD/get" describes them, and the server's terms for interstitials.</summary>
public sealed class InterstitialInfo(JsonNode? data)
{
    private readonly JsonNode? _terms = data.GetJson("condCfg");

    public int WeekPayment { get; } = data.GetInt("weekPayment");
    public int RegistDate { get; } = data.GetInt("registDate");

    /// <summary>The client counts on by itself.</summary>
    public int VideoTimes { get; set; } = data.GetInt("videoTimes");

    public int PopCount { get; } = data.GetInt("popCount");
    public int LoginTime { get; } = data.GetInt("loginTime");

    /// <summary>Below 0 for somebody who has never paid.</summary>
    public int LastPayDays { get; internal set; } = data.GetInt("lastPayDays");

    public int MaxPop => InterstitialCondition.Bound(_terms.GetInt("maxPop"));

    /// <summary>Seconds.</summary>
    public int MinInterval => _terms.GetInt("minInterval");

    public string[] ScreenNames { get; } = [.. data.GetJson("condCfg").GetArray("names").Select(name => JsonUtils.ToString(name))];
}
