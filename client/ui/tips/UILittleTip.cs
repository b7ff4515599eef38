namespace Tidewarden.Client;

/// <summary>The one shared bubble that is no window. It hangs below its target, with its point near its left end.</summary>
public sealed class UILittleTip : Component
{
    private const float PointFromLeft = 52;

    private static readonly OnDemand<UILittleTip> _propDesc = new("UI/UI_LittleTipBubble");

    [Bound] private Text _content = null!;

    /// <summary>A routine. The bubble stays until the next touch.</summary>
    public static IEnumerator Show(Node trans, string desc, Vector2 offset = default)
    {
        yield return _propDesc.Make(Global.Canvas?.Popup.Node ?? CanvasSingleton.GetCanvas()?.Node);
        if (_propDesc.Instance is not { } tip) yield break;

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
}
