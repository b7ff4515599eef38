using System.Buffers.Text;
using System.Text.Json;

namespace Tidewarden.Client;

/// <summary>Requests and replies as the log may show them. What has a secret's name is left to the <see cref="Redactor"/>.</summary>
internal static class RequestLog
{
    // An encoded message of this length may carry a head with the session's keys.
    private const int ShortestEncodedMessage = 64;

    private static readonly JsonSerializerOptions Pretty = new() { WriteIndented = true };

    static RequestLog() => World.Resetting += () => IsPretty = true;

    /// <summary>Whether replies are written over several lines.</summary>
    public static bool IsPretty { get; set; } = true;

    public static string TextOf(string gameUrl, Form form)
    {
        return string.Join('\n', form.Select(field =>
        {
            bool isSecret = IsSecret(gameUrl, field.Key, field.Value);
            return $"{field.Key}={(isSecret ? Redactor.Mask : Uri.EscapeDataString(field.Value))}";
        }));
    }

    public static string TextOf(string gameUrl, JsonNode? reply) => IsPersonal(gameUrl)
        ? $"ret={reply.GetJson(HTTPCallbackDecoder.DataKey).GetRequestRet()}"
        : reply?.ToJsonString(IsPretty ? Pretty : null) ?? "";

    /// <summary>These carry who the player is at the sign-in platform, or what they wrote, under names that look harmless.</summary>
    private static bool IsPersonal(string gameUrl) => gameUrl is URLs.GameLogin or URLs.BindAccount
        or URLs.SubmitEmail or URLs.SubmitFeedback or URLs.FeedbackList or URLs.ProfileData or URLs.ProfileUpdate;

    private static bool IsSecret(string gameUrl, string name, string value) =>
        (IsPersonal(gameUrl) && !name.StartsWith('_')) || (value.Length >= ShortestEncodedMessage && Base64.IsValid(value));
}
