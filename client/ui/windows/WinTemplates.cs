namespace Tidewarden.Client;

/// <summary>From a finished load to a window's object, telling the player when that fails.</summary>
internal static class WinTemplates
{
    private const string LoadWinResourceErrorKey = "WindowOpen.Error";

    private static bool IsGameCovered => Global.gameStatus != GameStatus.Playing || Global.Camera is { Cloud.Visible: true };

    /// <summary>The loaded template of a window. A request that has none is released, so that the next opening asks anew.</summary>
    public static Template? Take(WinID id, GameAssetRequest request)
    {
        Template? template = request.As<Template>();
        if (template?.Has<UIWin>() == true) return template;
        Report(id, template is null ? request.Error ?? "NotFound" : "NotAWindow");
        request.Unload();
        return null;
    }

    public static string? SkinKeyOf(Template template) => template.ValueOf<SkinUI>(nameof(SkinUI.skinKey));

    public static UIWin? Make(WinID id, GameAssetRequest? request)
    {
        if (request?.As<Template>() is not { } template) return null;
        var win = template.Instantiate<UIWin>(template.Has<Canvas>() ? null : Container(id));
        win.ID = id;
        return win;
    }

    // The login's canvas and the curtains cover the game's canvas, and a dialog has to be seen above them.
    private static Node? Container(WinID id) =>
        Global.Canvas is { } canvas && (!IsGameCovered || !WinConfig.IsCommon(id))
            ? canvas.Popup.Node
            : CanvasSingleton.GetCanvas()?.Node;

    private static void Report(WinID id, string error)
    {
        string ownKey = $"{LoadWinResourceErrorKey}.{error}";
        TopTip.Show(Language.GetText(Language.ContainsKey(ownKey) ? ownKey : LoadWinResourceErrorKey));
        Debug.LogError($"Load win resource fail with id = {id}, error = {error}");
    }
}
