namespace Tidewarden.Client;

/// <summary>What is the same for every property, by its key.</summary>
public static class PropertyUtils
{
    public static string GetPropertyChangeEventName(string key) => StringUtils.Format(EventNames.AfterPropertyChanged, key);

    /// <summary>Each sub key of such a property is another item, with its own name and picture.</summary>
    internal static bool IsDifferentPropBySubKey(string key) =>
        key is PropertyNames.GuardCardBox or PropertyNames.WheelSkin or PropertyNames.Pet
            or PropertyNames.HeadFrame or PropertyNames.LuckyBox;
}
