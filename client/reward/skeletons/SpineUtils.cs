namespace Tidewarden.Client;

/// <summary>Puts things into the hands of figures.</summary>
public static class SpineUtils
{
    public static void AttachSpriteToSpine(Skeleton spine, Sprite sprite, string slotName, float spriteScale = 1) =>
        spine.Attach(slotName, sprite, spriteScale);

    /// <summary>The slot is then empty, whatever the animations would show in it.</summary>
    public static void DettachSpriteFromSpine(Skeleton spine, string slotName) => spine.Attach(slotName, null);
}
