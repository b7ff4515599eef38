namespace Tidewarden.Client;

/// <summary>The frame of a small dialog, with one large button or two. The window that uses it sets its texts and listens to its buttons.</summary>
public sealed class UISmallWin : Component
{
    [Bound] public Text titleText = null!;
    [Bound] public Text largeBtnText = null!;
    [Bound] public Text leftBtnText = null!;
    [Bound] public Text rightBtnText = null!;
    [Bound] public Button closeBtn = null!;
    [Bound] public Button largeBtn = null!;
    [Bound] public Button leftBtn = null!;
    [Bound] public Button rightBtn = null!;
    [Bound] public Node contentTrans = null!;

    [Bound] private Node _buttons = null!;

    public void ShowBtns(bool showTwoBtn = false)
    {
        _buttons.SetActive(showTwoBtn);
        largeBtn.Node.SetActive(!showTwoBtn);
    }
}
