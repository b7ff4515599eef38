namespace Tidewarden.Client;

/// <summary>What has become of a swap, as the puzzle's and the slingshot's pushes number it.</summary>
public enum PushedTradeResult { Asked = 0, Accepted = 1, Cancelled = 200 }

public sealed class InformDataTradeSystem : FriendNotice
{
    /// <param name="propsInText">The sub keys of the props that the text names, behind the sender.</param>
    public InformDataTradeSystem(string textKey, int friendUid, JsonNode? push, params int[] propsInText)
        : base(HandleType.TradeSystem, friendUid, push, isFriend: true) =>
        Content = Language.GetText(textKey,
            [PlaceholderName, .. propsInText.Select(prop => PropertyUtils.GetPropertyNameText(push.GetString("modName"), prop))]);
}
