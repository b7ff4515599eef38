using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using pb;

namespace Tidewarden.Client;

/// <summary>What the server's refusals say to the player. The texts are the keys "E.NAME" or "E.NUMBER".</summary>
public static class ErrorCodeHelper
{
    private const string KeyPrefix = "E.";

    public static string GetErrorMessageKey(int errorCode) => KeyPrefix + Messages.NameOf((ZALT_ERR)errorCode);

    /// <summary>A code without a text gives a bad-network text with the code behind it, or null if no default is wanted.</summary>
    public static string? GetErrorMessage(int errorCode, bool useDefaultWhenNotFound = true) =>
        Find(GetErrorMessageKey(errorCode))
        ?? Find(StringUtils.Format(KeyPrefix + "{0}", errorCode))
        ?? (useDefaultWhenNotFound ? $"{NetUtils.BadNetworkText()}({errorCode})" : null);

    /// <summary>A placeholder for which there is no parameter is left out.</summary>
    public static string FormatErrorMessage(int errorCode, params object?[]? paramList)
    {
        return Regex.Replace(GetErrorMessage(errorCode)!, @"\{([0-9]{1,2})(:[^{}]*)?\}", placeholder =>
        {
            object? value = paramList?.ElementAtOrDefault(JsonUtils.ToInt(placeholder.Groups[1].Value));
            return StringUtils.Format($"{{0{placeholder.Groups[2]}}}", value);
        });
    }

    /// <summary>
    /// Shows the code's text as a top tip, and logs the code behind the prefix: the calling method's name, unless another is given.
    /// </summary>
    public static void ProcessErrorCodeGenerally(int errorCode, [CallerMemberName] string? msgPrefix = "", params object?[]? paramList)
    {
        string message = FormatErrorMessage(errorCode, paramList);
        if (message == "") Debug.LogError("ErrorCode:find message exception @", errorCode);
        else TopTip.Show(message);
        Debug.LogErrorFormat(" {0} ErrorCode:{1}", msgPrefix, errorCode);
    }

    /// <summary>The same, but only for the listed codes.</summary>
    public static void ProcessErrorCodeGenerallyOn(
        int errorCode, int[] supportedErrorCodeArr, [CallerMemberName] string? msgPrefix = "", params object?[]? paramList)
    {
        if (supportedErrorCodeArr.Contains(errorCode)) ProcessErrorCodeGenerally(errorCode, msgPrefix, paramList);
    }

    private static string? Find(string key) => Language.ContainsKey(key) && Language.GetText(key) is { Length: > 0 } text ? text : null;
}
