namespace Tidewarden.Client;

/// <summary>The one shared bubble that is no window. It hangs below its target, with its point near its left end.</summary>
public sealed class UILittleTip : Component
{
    private const string TemplatePath = "UI/UI_LittleTipBubble";
    private const float PointFromLeft = 52;

    private static UILittleTip? _propDesc;

    [Bound] private Text _content = null!;

    private GameAssetRequest? _request;

    /// <summary>A routine. The bubble stays until the next touch.</summary>
    public static IEnumerator Show(Node trans, string desc, Vector2 offset = default)
    {
        if (_propDesc.Alive() is null) yield return Load();
        if (_propDesc.Alive() is not { } tip) yield break;

        tip.Node.SetActive(true);
        TipBubble.Prepare(tip._content, tip.Node, desc);
        yield return null; // for the layout
        if (tip.IsDestroyed || !tip.Node.Active) yield break;
        tip.Rect.Pivot = new Vector2(PointFromLeft / tip.Rect.Width, 1);
        TipBubble.MoveTo(tip.Node, trans, offset);
        TipBubble.Grow(tip.Node);
    }

    protected override void Update()
    {
        if (!TipBubble.IsDismissed) return;
        Tween.StopAll(Node);
        Node.SetActive(false);
        Node.LocalScale = Vector3.Zero;
        EventCenter.Invoke(EventNames.PetCarryEffect, true);
    }

    protected override void OnDestroy() => _request?.Unload();

    private static IEnumerator Load()
    {
        GameAssetRequest request = GameAssets.LoadAsync<Template>(TemplatePath);
        bool kept = false;
        try
        {
            yield return request;
            // Another call may have made it meanwhile.
            if (_propDesc.Alive() is not null || request.As<Template>() is not { } template) yield break;
            _propDesc = template.Instantiate<UILittleTip>(Global.Canvas?.Popup.Node ?? CanvasSingleton.GetCanvas()?.Node);
            _propDesc._request = request;
            kept = true;
        }
        finally
        {
            if (!kept) request.Unload();
        }
    }
}
