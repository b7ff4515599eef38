namespace Tidewarden.Client;

/// <summary>The record of a private message to a friend.</summary>
/// <param name="optionType">1 while the partner has not written in this conversation, else 2.</param>
/// <param name="chatType">1 is a private chat.</param>
public sealed class ChatReportData(int fuid, int optionType, int chatType) : ReportDataBase(TableName)
{
    public const string TableName = "t_chat";

    public override string FormatContent() => Join(Global.userData.uid, fuid, optionType, chatType);
}
