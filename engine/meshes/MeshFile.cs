using System.Runtime.InteropServices;

namespace Tidewarden.Engine;

/// <summary>
/// The ".mesh" format. Each float of a vertex is a plane of its own: its range, then steps within that range as differences
/// from the vertex before, which an archive packs well. A plane that never changes is only its range.
/// </summary>
public static class MeshFile
{
    private const uint Mark = 0x3148534D;

    public static byte[] Write(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Mark);
        writer.Write(vertices.Length);
        writer.Write(indices.Length);

        ReadOnlySpan<float> floats = MemoryMarshal.Cast<Vertex, float>(vertices);
        var steps = new ushort[vertices.Length];
        for (int plane = 0; plane < Vertex.Floats; plane++)
        {
            float low = float.MaxValue, high = float.MinValue;
            for (int i = plane; i < floats.Length; i += Vertex.Floats)
                (low, high) = (Math.Min(low, floats[i]), Math.Max(high, floats[i]));
            writer.Write(low);
            writer.Write(high);
            if (high <= low) continue;

            float scale = StepsOf(plane) / (high - low);
            for (int i = 0; i < steps.Length; i++)
                steps[i] = (ushort)((floats[i * Vertex.Floats + plane] - low) * scale + 0.5f);
            WriteDifferences(writer, steps, IsWide(plane));
        }

        WriteDifferences(writer, indices, wide: true);
        return stream.ToArray();
    }

    /// <exception cref="InvalidDataException">The bytes are no mesh, or a damaged one.</exception>
    public static (Vertex[] Vertices, ushort[] Indices) Read(byte[] bytes)
    {
        try
        {
            return Read(new BinaryReader(new MemoryStream(bytes)));
        }
        catch (EndOfStreamException)
        {
            throw new InvalidDataException("The mesh is cut short.");
        }
    }

    private static (Vertex[], ushort[]) Read(BinaryReader reader)
    {
        if (reader.ReadUInt32() != Mark) throw new InvalidDataException("This is not a mesh.");
        int vertexCount = reader.ReadInt32(), indexCount = reader.ReadInt32();
        if (vertexCount is < 0 or > Mesh.MostVertices || indexCount < 0 || indexCount > reader.BaseStream.Length)
            throw new InvalidDataException("The mesh has impossible sizes.");

        Vertex[] vertices = GC.AllocateUninitializedArray<Vertex>(vertexCount);
        Span<float> floats = MemoryMarshal.Cast<Vertex, float>(vertices.AsSpan());
        for (int plane = 0; plane < Vertex.Floats; plane++)
        {
            float low = reader.ReadSingle();
            float high = reader.ReadSingle();
            float step = (high - low) / StepsOf(plane);
            ushort[]? steps = high > low ? ReadDifferences(reader, vertexCount, IsWide(plane)) : null;
            for (int i = 0; i < vertexCount; i++)
                floats[i * Vertex.Floats + plane] = steps is null ? low : low + steps[i] * step;
        }

        ushort[] indices = ReadDifferences(reader, indexCount, wide: true);
        if (indices.AsSpan().ContainsAnyInRange((ushort)vertexCount, ushort.MaxValue))
            throw new InvalidDataException("The mesh names a vertex that it does not have.");
        return (vertices, indices);
    }

    // Positions and picture coordinates need 16 bits; for the rest 8 are as good.
    private static bool IsWide(int plane) => plane is < 3 or 10 or 11;

    private static float StepsOf(int plane) => IsWide(plane) ? ushort.MaxValue : byte.MaxValue;

    private static void WriteDifferences(BinaryWriter writer, ReadOnlySpan<ushort> values, bool wide)
    {
        var bytes = new byte[values.Length * (wide ? 2 : 1)];
        for (int i = 0; i < values.Length; i++)
        {
            int difference = values[i] - (i == 0 ? 0 : values[i - 1]);
            bytes[i] = (byte)difference;
            if (wide) bytes[values.Length + i] = (byte)(difference >> 8);
        }

        writer.Write(bytes);
    }

    private static ushort[] ReadDifferences(BinaryReader reader, int count, bool wide)
    {
        var bytes = new byte[count * (wide ? 2 : 1)];
        reader.BaseStream.ReadExactly(bytes);
        var values = new ushort[count];
        int value = 0;
        for (int i = 0; i < count; i++)
        {
            value = wide ? (ushort)(value + (bytes[i] | bytes[count + i] << 8)) : (byte)(value + bytes[i]);
            values[i] = (ushort)value;
        }

        return values;
    }
}
