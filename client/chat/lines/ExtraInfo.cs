namespace Tidewarden.Client;

public enum ExtraChatType { None, UnionGroup, DungeonHelp, UnionRecruit = 4, UnionDotation = 6 }

/// <summary>On a class derived from <see cref="ExtraInfo"/>, whose constructor takes a line's "append".</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ChatExtraAttribute(ExtraChatType type) : Attribute
{
    public ExtraChatType Type => type;
}

/// <summary>What a chat line carries beside its text: a card that its row shows, and that can be tapped.</summary>
public class ExtraInfo(ExtraChatType type = ExtraChatType.None)
{
    public ExtraChatType Type => type;

    /// <summary>The line that stands for it. It may hold what players wrote, and is never markup.</summary>
    public string Msg { get; set; } = "";

    /// <summary>Its line is neither kept nor shown.</summary>
    public virtual bool NeedIgnore => false;

    /// <summary>Which pair of rows shows it in the chat center: the own at twice this plus 1, the others' behind that.</summary>
    public virtual int RowPair => Type == ExtraChatType.UnionDotation ? 5 : (int)Type;

    protected internal virtual void OnClick()
    {
    }
}

/// <summary>On the row of a line with an extra.</summary>
public interface IChatExtraInfo
{
    void SetExtraInfo(ChatMsg message, MyChatMgr.RoomType roomType);
}
