namespace Tidewarden.Wire;

/// <summary>What the client must know of a server before it has heard from it. All else comes with the version check.</summary>
public static class ServerDefaults
{
    public const int Port = 47810;

    /// <summary>Stands between the server's address and a request's path.</summary>
    public const string CgiPath = "tide_warden/m/";

    /// <summary>Encrypts the login and signs every encrypted request, unless both ends are set to another key.</summary>
    public const string BuiltInKey = "6c1f0b8e42d97a35c0e4f7a19b2d5863";
}
