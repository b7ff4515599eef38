namespace Tidewarden.Engine;

/// <summary>A game that allocates nothing never collects by itself, so what loading leaves behind would stay for ever.</summary>
public static class Memory
{
    /// <summary>Collects beside the running game. Textures and meshes give their graphics memory back when they are collected.</summary>
    public static void Sweep()
    {
        if (GameWindow.IsOpen) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>Returns all that is unused to the system. It costs about a frame: call it where a load ends.</summary>
    public static void GiveBack()
    {
        if (GameWindow.IsOpen) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
    }
}
