namespace Tidewarden.Client;

/// <summary>One call to the stand-in platform, in the name of the account that is signed in.</summary>
internal sealed class SocialCall(string path, Form fields)
{
    private const float TimeoutSeconds = 10;

    public JsonNode? Answer { get; private set; }

    /// <summary>The reason of a refusal in the player's language; empty when the platform has done as asked.</summary>
    public string Error { get; private set; } = "";

    /// <summary>A routine.</summary>
    public IEnumerator Send()
    {
        fields["access_token"] = FacebookUtil.Sdk.AccessToken;
        using WebRequest request = ReportHelper.Post(GameClient.ServerAddress + path, fields, TimeoutSeconds);
        yield return request;
        Answer = request.Succeeded ? JsonUtils.ParseJson(request.Text) : null;
        string reason = Answer is null ? SocialPaths.Unavailable : Answer.GetString("error");
        if (reason != "") Error = Language.GetText($"SocialSheet.error.{reason}");
    }
}
