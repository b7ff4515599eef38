using System.Collections.Concurrent;
using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>OpenGL's own numbers.</summary>
internal static class Gl
{
    public const int UnsignedByte = 0x1401;
    public const int Float = 0x1406;
    public const int MagFilter = 0x2800;
    public const int MinFilter = 0x2801;
    public const int WrapS = 0x2802;
    public const int WrapT = 0x2803;
    public const int Linear = 0x2601;
    public const int LinearMipmapNearest = 0x2701;
    public const int Repeat = 0x2901;
    public const int ClampToEdge = 0x812F;
}

/// <summary>Graphics memory that any thread gave up and only the main thread may free.</summary>
internal static class GpuLeftovers
{
    private static readonly ConcurrentQueue<uint> Textures = [];
    private static readonly ConcurrentQueue<uint> Framebuffers = [];
    private static readonly ConcurrentQueue<(uint Array, uint Vertices, uint Indices)> Meshes = [];

    public static void AddMesh(uint array, uint vertices, uint indices)
    {
        if (array != 0) Meshes.Enqueue((array, vertices, indices));
    }

    public static void AddTexture(uint id)
    {
        if (id != 0) Textures.Enqueue(id);
    }

    public static void AddFramebuffer(uint id)
    {
        if (id != 0) Framebuffers.Enqueue(id);
    }

    public static void Free()
    {
        while (Framebuffers.TryDequeue(out uint id)) Rlgl.UnloadFramebuffer(id);
        while (Textures.TryDequeue(out uint id)) Rlgl.UnloadTexture(id);
        while (Meshes.TryDequeue(out (uint Array, uint Vertices, uint Indices) mesh))
        {
            Rlgl.UnloadVertexArray(mesh.Array);
            Rlgl.UnloadVertexBuffer(mesh.Vertices);
            Rlgl.UnloadVertexBuffer(mesh.Indices);
        }
    }
}
