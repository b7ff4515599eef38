namespace Tidewarden.Client;

/// <summary>The desktop's question whether the game may send notifications. It stands above the whole game.</summary>
public sealed class PermissionSheet : Component
{
    private const string TemplatePath = "Desktop/PermissionSheet";

    private static bool s_isAsking;

    [Bound] private Rect _sheet = null!;
    [Bound] private Button _allow = null!;
    [Bound] private Button _deny = null!;

    private bool _isAnswered;
    private bool? _answer;

    /// <summary>A routine. The callback does not come when the player backs out, or when the sheet stands already.</summary>
    public static IEnumerator Ask(Action<bool> answer)
    {
        if (s_isAsking) yield break;
        s_isAsking = true;
        GameAssetRequest request = GameAssets.LoadAsync<Template>(TemplatePath);
        try
        {
            yield return request;
            if (request.As<Template>()?.Instantiate<PermissionSheet>() is { } sheet) yield return sheet.Stand(answer);
        }
        finally
        {
            s_isAsking = false;
            request.Unload();
        }
    }

    protected override void Awake()
    {
        _allow.Clicked += () => Answer(true);
        _deny.Clicked += () => Answer(false);
    }

    private void Answer(bool? allowed)
    {
        if (!_isAnswered) (_isAnswered, _answer) = (true, allowed);
    }

    private IEnumerator Stand(Action<bool> answer)
    {
        var back = new BackInfo(nameof(PermissionSheet)) { close = () => Answer(null) };
        EventCenter.Invoke(EventNames.OpenWindow, back);
        while (!_isAnswered && !IsDestroyed) yield return null;
        EventCenter.Invoke(EventNames.CloseWindow, back);
        if (_answer is { } allowed) answer(allowed);
        if (IsDestroyed) yield break;

        EventCenter.Invoke(EventNames.PushPermissionAnswered);
        _sheet.SlideYTo(-_sheet.Height, 0.16f).Eased(Ease.InQuad);
        yield return Node.Require<CanvasGroup>().FadeTo(0, 0.16f);
        Node.Destroy();
    }
}
