using System.Buffers.Binary;

namespace Tidewarden.Engine;

/// <summary>The checksum of zip files, which the library's reader leaves unchecked.</summary>
internal static class Checksum
{
    // Four tables of 256, so that four bytes take one step.
    private static readonly uint[] Tables = MakeTables();

    public static uint Crc32(ReadOnlySpan<byte> bytes)
    {
        uint sum = uint.MaxValue;
        for (; bytes.Length >= 4; bytes = bytes[4..])
        {
            sum ^= BinaryPrimitives.ReadUInt32LittleEndian(bytes);
            sum = Tables[768 + (byte)sum] ^ Tables[512 + (byte)(sum >> 8)] ^ Tables[256 + (byte)(sum >> 16)] ^ Tables[sum >> 24];
        }

        foreach (byte next in bytes) sum = Tables[(byte)(sum ^ next)] ^ (sum >> 8);
        return ~sum;
    }

    private static uint[] MakeTables()
    {
        var tables = new uint[1024];
        for (uint i = 0; i < 256; i++)
        {
            tables[i] = i;
            for (int bit = 0; bit < 8; bit++) tables[i] = (tables[i] >> 1) ^ ((tables[i] & 1) * 0xEDB88320);
        }

        for (int i = 256; i < tables.Length; i++) tables[i] = (tables[i - 256] >> 8) ^ tables[(byte)tables[i - 256]];
        return tables;
    }
}
