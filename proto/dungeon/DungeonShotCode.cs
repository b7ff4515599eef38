using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>One shell that was fired at the sea monster, as its cannoneer claims it.</summary>
/// <param name="Damage">With the factors of weakness and rage in it.</param>
/// <param name="Time">Unix seconds of the device.</param>
public readonly record struct DungeonShot(int Damage, int Multiple, long Time);

/// <summary>How a shot travels: as digits that stand for other digits, beside a signature.</summary>
/// <param name="key">The ten digits that stand for 0 to 9, and then the word that signs. Both ends need the same.</param>
public sealed class DungeonShotCode(string key)
{
    private const int Digits = 10, TimeLength = 10, MultipleLength = 2;

    public string Encode(DungeonShot shot) =>
        string.Concat(string.Create(CultureInfo.InvariantCulture, $"1{shot.Damage:0000}{shot.Multiple:00}{shot.Time}")
            .Select(digit => key[digit - '0']));

    /// <summary>Null for what no client has written.</summary>
    public DungeonShot? Decode(string data)
    {
        string plain = string.Concat(data.Select(sign => key.IndexOf(sign, 0, Digits)).Where(digit => digit >= 0));
        int damageEnd = plain.Length - TimeLength - MultipleLength;
        if (plain.Length != data.Length || damageEnd < 5 || plain[0] != '1') return null;
        if (!int.TryParse(plain.AsSpan(1, damageEnd - 1), CultureInfo.InvariantCulture, out int damage)) return null;
        int multiple = int.Parse(plain.AsSpan(damageEnd, MultipleLength), CultureInfo.InvariantCulture);
        long time = long.Parse(plain.AsSpan(damageEnd + MultipleLength), CultureInfo.InvariantCulture);
        return new DungeonShot(damage, multiple, time);
    }

    /// <summary>32 lower-case hex digits.</summary>
    public string Sign(string data, string dungeonId) =>
        Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(data + dungeonId + key[Digits..])));
}
