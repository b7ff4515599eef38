namespace Tidewarden.Client;

/// <summary>The pictures and objects that stand inside rich texts.</summary>
public sealed class RichTextAssetsMgr : ComponentSingleton<RichTextAssetsMgr>;
