using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One wheel as the seal event knows it. Sectors count from 1.</summary>
public sealed class SealWheelInfo
{
    public SealWheelInfo()
    {
    }

    public SealWheelInfo(JsonNode? json)
    {
        wheelLevel = json.GetInt("zhuanpanID");
        skinID = json.GetInt("skinID");
        sealedIndex = Ids(json, "sealedID");
        replaceAsSealIndex = Ids(json, "sealReplace");
    }

    public SealWheelInfo(pb.SealInfoRsp reply)
    {
        pb.SealZhuanPan wheel = reply.Zhuanpan ?? new pb.SealZhuanPan();
        wheelLevel = wheel.ZhuanpanID;
        sealedIndex = [.. wheel.SealedID];
        replaceAsSealIndex = [.. wheel.SealReplace];
        skinID = reply.Wear.FirstOrDefault(worn => worn.Type == PropertyNames.WheelSkin)?.Id ?? 0;
    }

    public int wheelLevel { get; }

    /// <summary>0 for none.</summary>
    public int skinID { get; }

    public List<int> sealedIndex { get; } = [];

    /// <summary>The sectors that are seal sectors while the event runs.</summary>
    public List<int> replaceAsSealIndex { get; } = [];

    public bool IsSealed(int sectorId) => sealedIndex.Contains(sectorId);

    public bool IsReplacedAsSeal(int sectorId) => replaceAsSealIndex.Contains(sectorId);

    public void AddSealedIndex(int sectorId)
    {
        if (!IsSealed(sectorId)) sealedIndex.Add(sectorId);
    }

    public bool RemoveSealed(int sectorId) => sealedIndex.Remove(sectorId);

    private static List<int> Ids(JsonNode? json, string key)
    {
        List<int> ids = [];
        foreach (JsonNode? id in json.GetArray(key))
        {
            if (int.TryParse(JsonUtils.ToString(id), CultureInfo.InvariantCulture, out int number)) ids.Add(number);
        }

        return ids;
    }
}
