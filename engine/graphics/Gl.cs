using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>OpenGL's own numbers, and the few calls that the window library does not pass on.</summary>
internal static unsafe class Gl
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

    private const int Texture2D = 0x0DE1, TextureWidth = 0x1000, Rgba = 0x1908, Rgba8 = 0x8058, RendererName = 0x1F01;

    private static readonly string LibraryName = OperatingSystem.IsWindows() ? "opengl32.dll"
        : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL"
        : "libGL.so.1";

    private static readonly nint Library = NativeLibrary.TryLoad(LibraryName, out nint library) ? library : 0;

    // Every system's library has all of these but the last.
    private static readonly nint FinishCall = Find("glFinish"), GenTextures = Find("glGenTextures"), TexImage = Find("glTexImage2D"),
        TexSubImage = Find("glTexSubImage2D"), GetLevelParameter = Find("glGetTexLevelParameteriv"), GetText = Find("glGetString"),
        TexStorage = Find("glTexStorage2D");

    /// <summary>What draws: the graphics chip, or the program in its place.</summary>
    public static string Renderer => Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)GetText)(RendererName)) ?? "";

    /// <summary>A function of the system's OpenGL library; 0 when it has none of that name.</summary>
    public static nint Find(string name) => Library != 0 && NativeLibrary.TryGetExport(Library, name, out nint function) ? function : 0;

    public static void Finish() => ((delegate* unmanaged<void>)FinishCall)();

    /// <summary>An RGBA texture with room for so many ever smaller copies, and nothing in it yet.</summary>
    public static uint CreateTexture(int width, int height, int levels)
    {
        uint id;
        ((delegate* unmanaged<int, uint*, void>)GenTextures)(1, &id);
        Rlgl.EnableTexture(id);

        // All levels at once where the driver can: level by level it copies them, and locks other contexts out meanwhile.
        int made = 0;
        if (TexStorage != 0) ((delegate* unmanaged<int, int, int, int, int, void>)TexStorage)(Texture2D, levels, Rgba8, width, height);
        ((delegate* unmanaged<int, int, int, int*, void>)GetLevelParameter)(Texture2D, 0, TextureWidth, &made);
        for (int level = 0; made == 0 && level < levels; level++)
        {
            ((delegate* unmanaged<int, int, int, int, int, int, int, int, nint, void>)TexImage)(
                Texture2D, level, Rgba8, Math.Max(1, width >> level), Math.Max(1, height >> level), 0, Rgba, UnsignedByte, 0);
        }

        Rlgl.DisableTexture();
        return id;
    }

    public static void WriteRows(uint texture, int level, int top, int width, int rows, nint rgba)
    {
        Rlgl.EnableTexture(texture);
        using (Driver.TakeTurn())
        {
            ((delegate* unmanaged<int, int, int, int, int, int, int, int, nint, void>)TexSubImage)(
                Texture2D, level, 0, top, width, rows, Rgba, UnsignedByte, rgba);
        }

        Rlgl.DisableTexture(); // a context that has it bound would keep it alive
    }
}

/// <summary>Graphics memory that any thread gave up and only the main thread may free.</summary>
internal static class GpuLeftovers
{
    private static readonly ConcurrentQueue<uint> Textures = [];
    private static readonly ConcurrentQueue<uint> Framebuffers = [];
    private static readonly ConcurrentQueue<(uint Array, uint Vertices, uint Indices)> Meshes = [];

    public static void AddMesh(uint array, uint vertices, uint indices)
    {
        if (vertices != 0) Meshes.Enqueue((array, vertices, indices));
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
            if (mesh.Array != 0) Rlgl.UnloadVertexArray(mesh.Array);
            Rlgl.UnloadVertexBuffer(mesh.Vertices);
            Rlgl.UnloadVertexBuffer(mesh.Indices);
        }
    }
}
