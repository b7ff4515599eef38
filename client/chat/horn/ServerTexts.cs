namespace Tidewarden.Client;

/// <summary>What the server itself has to tell the player: dialogs, and lines for the horn bar.</summary>
internal static class ServerTexts
{
    private const string TemplateKey = "ServerMsg.StructuredMsg.";
    private const string TextKeyParameter = "language.";
    private const int MostHoursOfGentleWarning = 2;

    [Push("ServerMsg")]
    private static void OnGetServerMsg(JsonObject push)
    {
        string text = push.GetString("message");
        switch (push.GetString("type"))
        {
            case "quit":
                CoroutineProxy.Start(UIConfirmOption.Show(text, hideCancelBtn: true, static confirmed =>
                {
                    if (confirmed) Utils.QuitGame();
                }));
                break;
            case "confirm":
                Tell(text);
                break;
            case "addict":
                int hours = push.GetInt("code", 1);
                Tell(Language.GetText(hours > MostHoursOfGentleWarning ? "Common.AddictMore" : "Common.Addict", hours));
                break;
            case "broadcast":
                OnGetBroadcastServerMsg(push.GetJson("message"));
                break;
            default:
                Horn.Show(text);
                break;
        }
    }

    private static void Tell(string text) => CoroutineProxy.Start(UIConfirmOption.Show(text));

    private static void OnGetBroadcastServerMsg(JsonNode? message)
    {
        if (message is null)
        {
            Debug.LogError("ServerMsg.broadcast message = null");
            return;
        }

        int id = message.GetInt("id");
        JsonObject param = message.GetJson("param") as JsonObject ?? [];
        if (FeatureHook<BroadcastAttribute>.All.FirstOrDefault(handler => handler.Mark.Id == id) is { } owner)
            owner.Call(param);
        else HandleNormalBroadcastServerMsg(id, param);
    }

    private static void HandleNormalBroadcastServerMsg(int id, JsonObject param)
    {
        string line = Language.ContainsKey(TemplateKey + id) ? Language.GetText(TemplateKey + id) : "";
        if (line == "")
        {
            Debug.LogError("ServerMsg.broadcast messageContent = null");
            return;
        }

        foreach ((string name, JsonNode? value) in param) line = line.Replace($"{{{name}}}", WordsFor(name, value));
        Horn.Show(line);
    }

    private static string WordsFor(string name, JsonNode? value)
    {
        string word = JsonUtils.ToString(value);
        try
        {
            if (name == "item") return PropertyUtils.GetRewardDescription(new RewardData(value));
            if (!name.StartsWith(TextKeyParameter, StringComparison.Ordinal)) return Text.Literal(word);
            return Language.ContainsKey(word) ? Language.GetText(word) : throw new KeyNotFoundException($"there is no text \"{word}\"");
        }
        catch (Exception error)
        {
            Debug.LogError($"ServerMsg.broadcast parameter {name} failed: {error.Message}");
            return "";
        }
    }
}
