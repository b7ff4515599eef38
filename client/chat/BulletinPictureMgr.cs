namespace Tidewarden.Client;

/// <summary>Picture bulletins.</summary>
public sealed class BulletinPictureMgr : ComponentSingleton<BulletinPictureMgr>;
