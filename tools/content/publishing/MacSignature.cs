using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Content;

/// <summary>
/// Signs a program for macOS without naming a signer: the system then knows whether it, or the bundle around it, has been changed.
/// The program must have been signed before, as the .NET SDK does; the new signature takes the place of that one, at the file's end.
/// </summary>
internal static class MacSignature
{
    private const int CommandSize = 8, HeaderSize = 32;
    private const uint SegmentCommand = 0x19, SignatureCommand = 0x1D;
    private const uint AllParts = 0xFADE0CC0, Directory = 0xFADE0C02, Requirements = 0xFADE0C01, Signer = 0xFADE0B01;
    private const int DirectorySize = 88, PageBits = 12, SegmentPage = 1 << 14;
    private const int SpecialHashes = 3; // the bundle's seal, the requirements and Info.plist stand before the pages, in this order

    public static byte[] Sign(byte[] program, string identifier, byte[] about, byte[] seal)
    {
        (int signatureCommand, int lastSegment, int codeSegment) = FindCommands(program);
        int codeSize = ReadInt(program, signatureCommand + 8);
        byte[] name = Encoding.UTF8.GetBytes(identifier + "\0");
        int pages = (codeSize + (1 << PageBits) - 1) >> PageBits;
        int hashes = DirectorySize + name.Length + SpecialHashes * SHA256.HashSizeInBytes;
        byte[] requirements = Part(Requirements, new byte[4]), signer = Part(Signer, []);
        int directorySize = hashes + pages * SHA256.HashSizeInBytes;
        int size = 12 + 3 * 8 + directorySize + requirements.Length + signer.Length;

        // The signature covers the headers too, which say how long it is.
        WriteInt(program, signatureCommand + 12, size);
        long segmentStart = ReadLong(program, lastSegment + 40);
        long segmentSize = codeSize + size - segmentStart;
        WriteLong(program, lastSegment + 48, segmentSize);
        WriteLong(program, lastSegment + 32, (segmentSize + SegmentPage - 1) / SegmentPage * SegmentPage);

        ReadOnlySpan<byte> code = program.AsSpan(0, codeSize);
        var directory = new List<byte>();
        directory.AddRange(Numbers(0x20400, 2 /* nobody signed */, (uint)hashes, DirectorySize, SpecialHashes, (uint)pages, (uint)codeSize));
        directory.AddRange([SHA256.HashSizeInBytes, 2 /* SHA-256 */, 0, PageBits]);
        directory.AddRange(Numbers(0, 0, 0, 0, 0, 0)); // spare, scattered, team, spare, and the size again for programs beyond 4 GB
        directory.AddRange(Numbers(0, (uint)ReadLong(program, codeSegment + 40), 0, (uint)ReadLong(program, codeSegment + 48), 0, 1 /* a program */));
        directory.AddRange(name);
        foreach (byte[] special in (byte[][])[seal, requirements, about]) directory.AddRange(SHA256.HashData(special));
        for (int at = 0; at < codeSize; at += 1 << PageBits)
            directory.AddRange(SHA256.HashData(code[at..Math.Min(codeSize, at + (1 << PageBits))]));

        byte[] described = Part(Directory, [.. directory]);
        uint first = 12 + 3 * 8;
        uint second = first + (uint)described.Length;
        uint third = second + (uint)requirements.Length;
        byte[] index = Numbers(3, 0, first, 2, second, 0x10000, third);
        return [.. code, .. Part(AllParts, [.. index, .. described, .. requirements, .. signer])];
    }

    private static (int Signature, int LastSegment, int CodeSegment) FindCommands(byte[] program)
    {
        if (BinaryPrimitives.ReadUInt32LittleEndian(program) != 0xFEEDFACF)
            throw new InvalidDataException("This is no program for macOS");
        int signature = 0, last = 0, code = 0;
        for (int left = ReadInt(program, 16), at = HeaderSize; left > 0; left--, at += ReadInt(program, at + 4))
        {
            uint kind = (uint)ReadInt(program, at);
            if (kind == SignatureCommand) signature = at;
            if (kind != SegmentCommand) continue;
            string name = Encoding.ASCII.GetString(program, at + CommandSize, 16).TrimEnd('\0');
            if (name == "__LINKEDIT") last = at;
            if (name == "__TEXT") code = at;
        }

        return signature > 0 && last > 0 && code > 0
            ? (signature, last, code)
            : throw new InvalidDataException("The program has not been signed before");
    }

    private static byte[] Part(uint kind, byte[] content) => [.. Numbers(kind, 8 + (uint)content.Length), .. content];

    /// <summary>Big-endian, unlike the numbers in the rest of the program.</summary>
    private static byte[] Numbers(params uint[] numbers)
    {
        byte[] bytes = new byte[4 * numbers.Length];
        for (int i = 0; i < numbers.Length; i++)
            BinaryPrimitives.WriteUInt32BigEndian(bytes.AsSpan(4 * i), numbers[i]);
        return bytes;
    }

    private static int ReadInt(byte[] bytes, int at) => BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(at));

    private static long ReadLong(byte[] bytes, int at) => BinaryPrimitives.ReadInt64LittleEndian(bytes.AsSpan(at));

    private static void WriteInt(byte[] bytes, int at, int value) => BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at), value);

    private static void WriteLong(byte[] bytes, int at, long value) => BinaryPrimitives.WriteInt64LittleEndian(bytes.AsSpan(at), value);
}
