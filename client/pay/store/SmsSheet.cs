namespace Tidewarden.Client;

/// <summary>Stands in for the phone's composer of text messages.</summary>
public sealed class SmsSheet : Component
{
    private const float TimeoutSeconds = 20;

    [Bound] private Text _number = null!;
    [Bound] private Text _message = null!;

    /// <summary>The network hears of a message that was thrown away too, so that nobody waits for it.</summary>
    internal static IEnumerator Compose(string number, string content)
    {
        bool isSent = false;
        yield return PhoneSheet.Ask("Desktop/SmsSheet", sheet => sheet.Require<SmsSheet>().Show(number, content), isYes => isSent = isYes == true);
        var form = new Form { ["to"] = number, ["text"] = content, ["sent"] = isSent ? 1 : 0 };
        using WebRequest request = ReportHelper.Post(GameClient.ServerAddress + GatewayPaths.Root + GatewayPaths.SmsCentre, form, TimeoutSeconds);
        yield return request;
    }

    private void Show(string number, string content)
    {
        _number.Value = Language.GetText("Desktop.sms.to", Text.Literal(number));
        _message.Value = content;
    }
}
