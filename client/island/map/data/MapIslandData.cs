namespace Tidewarden.Client;

/// <summary>An island's level and gold, with an event for each.</summary>
public sealed class MapIslandData
{
    private const int HighestLevel = 5;

    private int _level, _gold;

    /// <summary>With the level that was asked for, which may lie beyond the limits.</summary>
    public event Action<int>? LevelChange;
    public event Action<int>? GoldChange;

    public int id { get; private set; }

    public int level
    {
        get => _level;
        set
        {
            if (value == _level) return;
            _level = Math.Clamp(value, 0, HighestLevel);
            LevelChange?.Invoke(value);
        }
    }

    public int gold
    {
        get => _gold;
        set
        {
            if (value == _gold) return;
            _gold = value;
            GoldChange?.Invoke(value);
        }
    }

    public void Parse(int islandId, JsonNode? json = null) => (id, _level, _gold) = (islandId, json.GetInt("level"), json.GetInt("gold"));
}

/// <summary>What each island produces at each of its levels.</summary>
public sealed class MapLevelUpData
{
    private const int Levels = 5;

    public int open;

    /// <summary>By island and level, both from 0.</summary>
    public int[,] upDatas = new int[0, Levels];
    public float[] rate = [];
    public int[] maxProduct = [];

    public void Parse(JsonNode? json)
    {
        open = json.GetInt("open");
        maxProduct = Numbers(json, "maxProduct");
        JsonObject islands = json.GetJson("island") as JsonObject ?? [];
        (upDatas, rate) = (new int[islands.Count, Levels], new float[islands.Count]);
        for (int row = 0; row < islands.Count; row++)
        {
            JsonNode? island = islands.GetJson($"{row + 1}");
            rate[row] = island.GetFloat("rate");
            foreach ((int level, int product) in Numbers(island, "product").Take(Levels).Index()) upDatas[row, level] = (int)(rate[row] * product);
        }
    }

    private static int[] Numbers(JsonNode? json, string key) => [.. json.GetArray(key).Select(static number => JsonUtils.ToInt(number))];
}

/// <summary>Names two nodes of an island on the chart.</summary>
public sealed class MapIslandRefStub : Component
{
    [Bound] public Node? ShipPosition { get; private set; }

    [Bound] public Node? Root { get; private set; }
}
