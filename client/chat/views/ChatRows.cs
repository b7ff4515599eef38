namespace Tidewarden.Client;

/// <summary>A chat row with a bubble that fits its text.</summary>
public class UIChatNormalMsg : UIChatMsgBase
{
    private const float TextMargin = 10, LowestBubble = 57;

    [Bound] public Vector2 textMin;
    [Bound] public Vector2 textMax = new(264, int.MaxValue);
    [Bound] public Vector2 bgSizeOffset = new(40, 15);
    [Bound] public float minHeight = 100;
    [Bound] private Rect _contentBgRect = null!;
    [Bound] private LayoutElement _layoutElement = null!;
    [Bound] private Text _content = null!;

    public void SetMsg(string text)
    {
        _content.Value = text;
        ChangeSize();
    }

    private void ChangeSize()
    {
        _content.Rect.Size = new Vector2(Math.Clamp(_content.PreferredWidth + TextMargin, textMin.X, textMax.X), textMin.Y);
        _content.Rect.Height = Math.Clamp(_content.PreferredHeight + TextMargin, textMin.Y, textMax.Y);
        _contentBgRect.Size = Vector2.Max(_content.Rect.Size + bgSizeOffset, new Vector2(0, LowestBubble));
        _layoutElement.PreferredHeight = Math.Max(minHeight, _contentBgRect.Height + Math.Abs(_contentBgRect.AnchoredPosition.Y));
    }
}

/// <summary>The row of an extra whose feature has none of its own: its line on a card that can be tapped.</summary>
public sealed class UIChatCardMsg : UIChatNormalMsg, IChatExtraInfo
{
    [Bound] private Button _button = null!;

    private ExtraInfo _extra = new();

    public void SetExtraInfo(ChatMsg message, MyChatMgr.RoomType roomType)
    {
        _extra = message.extralInfo!;
        SetMsg(_extra.Msg);
    }

    protected override void OnAwake() => _button.Clicked += () => AdditionalChatMgr.Instance.ExtraClickToSkip(_extra);
}

/// <summary>Name and words in one text, for the race.</summary>
public sealed class UIChatSimpleMsg : Component
{
    private const int NameLimit = 6;
    private const float Width = 300, LowestRow = 35;

    [Bound] private LayoutElement _layoutElement = null!;
    [Bound] private Text _txt = null!;

    public void SetMsg(RoomChatMsg message, int captainUid)
    {
        string line = Text.Literal($"{Utils.ShortenNick(message.SenderBaseData.Name, NameLimit)}:{message.msg}");
        _txt.Value = message.senderID == captainUid ? $"<color=#FF8780FF>{line}</color>" : line;
        _txt.Rect.Width = Width;
        _txt.Rect.Height = _txt.PreferredHeight + 5;
        _layoutElement.PreferredHeight = Math.Max(LowestRow, _txt.PreferredHeight + 15);
    }
}

/// <summary>A notice or a time between the lines.</summary>
public sealed class UIChatSysMsg : Component
{
    [Bound] private Rect _bg = null!;
    [Bound] private Text _txt = null!;

    public void SetMsg(string text)
    {
        _txt.Value = text;
        _bg.Size = new Vector2(Math.Max(150, _txt.PreferredWidth + 20), 32);
    }
}
