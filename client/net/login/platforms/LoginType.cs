namespace Tidewarden.Client;

/// <summary>How a player signs in.</summary>
public static class LoginType
{
    public const int None = -1;
    public const int Guest = 0;
    public const int Facebook = 1;
    public const int QQ = 3;
    public const int WX = 4;
    public const int Apple = 5;
    public const int iOSGuestTencent = 10;

    /// <summary>What text keys call a login type; empty for one that they do not name.</summary>
    public static string GetAbbreviationKeyInLanguage(int type) => type switch
    {
        0 or 10 => "Guest",
        1 => "Facebook",
        3 => "QQ",
        4 => "WX",
        5 => "Apple",
        _ => "",
    };
}
