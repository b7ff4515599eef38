namespace Tidewarden.Client;

/// <summary>An icon that explains itself when it is pressed.</summary>
public sealed class UIPetPropBtn : Component
{
    private static readonly Vector2 Below = new(0, -35);

    [Bound] private string _key = "";
    [Bound] private Node? icon;

    protected override void Start() => Node.Require<Button>().Clicked += OnBtnClick;

    private void OnBtnClick() => UIManager.Open(WinID.UILittleTipDown, new UILittltTip.Param(icon ?? Node, Language.GetText(_key), Below));
}
