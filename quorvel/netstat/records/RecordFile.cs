using System.Buffers.Binary;
using Google.Protobuf;

namespace Quorvel;

/// <summary>One record as it stands in a file.</summary>
public readonly record struct StoredRecord(RecordType Type, ReadOnlyMemory<byte> Body)
{
    public int Length => RecordFile.HeadLength + Body.Length;

    /// <summary>Null when the body is not the message that the type promises.</summary>
    public IMessage? Parse()
    {
        MessageParser? parser = Type switch
        {
            RecordType.AppInfo => AppInfo.Parser,
            RecordType.DeviceInfo => DeviceInfo.Parser,
            RecordType.RuntimeInfo => RuntimeInfo.Parser,
            RecordType.NetworkEvent => NetworkEvent.Parser,
            RecordType.NetworkStat => NetworkStat.Parser,
            _ => null,
        };
        try
        {
            return parser?.ParseFrom(Body.Span);
        }
        catch (InvalidProtocolBufferException)
        {
            return null;
        }
    }
}

/// <summary>
/// The format of record files: nothing but records, each four little-endian words (version, length of the body, type, sub-type) and
/// an encoded message. The first three describe device, app and moment.
/// </summary>
public static class RecordFile
{
    public const int HeadLength = 16;

    private const int HeaderRecords = 3;

    public static byte[] Encode(RecordType type, int subType, IMessage message)
    {
        byte[] body = WFProtoUtils.EncodeMessage(message);
        byte[] record = new byte[HeadLength + body.Length];
        ReadOnlySpan<int> heads = [NetStatPlugin.VERSION_CODE, body.Length, (int)type, subType];
        for (int i = 0; i < heads.Length; i++) BinaryPrimitives.WriteInt32LittleEndian(record.AsSpan(i * 4), heads[i]);
        body.CopyTo(record, HeadLength);
        return record;
    }

    /// <summary>The records up to the first that is not whole. After a power cut a tail may also be all zeros.</summary>
    public static List<StoredRecord> Read(ReadOnlyMemory<byte> file)
    {
        List<StoredRecord> records = [];
        for (; file.Length >= HeadLength; file = file[records[^1].Length..])
        {
            int version = Word(0), length = Word(1), type = Word(2);
            if (version <= 0 || type <= 0 || length < 0 || length > file.Length - HeadLength) break;
            records.Add(new StoredRecord((RecordType)type, file.Slice(HeadLength, length)));
        }

        return records;

        int Word(int index) => BinaryPrimitives.ReadInt32LittleEndian(file.Span[(index * 4)..]);
    }

    /// <summary>Writes in one piece; if that fails, the file is as it was.</summary>
    internal static void Append(Stream file, ReadOnlySpan<byte> records)
    {
        long before = file.Position;
        try
        {
            file.Write(records);
        }
        catch
        {
            file.SetLength(before);
            throw;
        }
    }

    /// <summary>Cuts off what a run that was killed left half written. A file without all its header records is emptied.</summary>
    internal static void CutUnfinishedTail(string path)
    {
        byte[] bytes = File.ReadAllBytes(path);
        List<StoredRecord> records = Read(bytes);
        int whole = records.Count < HeaderRecords ? 0 : records.Sum(record => record.Length);
        if (whole == bytes.Length) return;
        using FileStream file = File.OpenWrite(path);
        file.SetLength(whole);
    }
}
