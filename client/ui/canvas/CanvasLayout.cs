namespace Tidewarden.Client;

/// <summary>Moves its node into a layer of the game canvas as it is made. A window without one stands in the pop-up layer.</summary>
public sealed class CanvasLayout : Component
{
    [Bound] public Layer layer = Layer.Content;

    public enum Layer { Scene = 10, Content = 20, Popup = 30, DynamicContent1 = 40, DynamicContent2 = 45 }

    protected override void Awake()
    {
        if (Global.Canvas is not { } canvas)
        {
            if (Node.Parent is null && Global.gameStatus != GameStatus.Login)
                Debug.LogError($"[CanvasLayout] The global canvas is missing: game status = {Global.gameStatus}, name = {Node.Name}");
            return;
        }

        Canvas container = layer switch
        {
            Layer.Scene => canvas.Scene,
            Layer.Content => canvas.Content,
            Layer.DynamicContent1 => canvas.DynamicContent1,
            Layer.DynamicContent2 => canvas.DynamicContent2,
            _ => canvas.Popup,
        };
        Node.Layer = Layers.Of("UI");
        Node.SetParent(container.Node);
    }

    protected override void Start() => Destroy();
}
