namespace Tidewarden.Play;

internal sealed class ChatMoves : RandomMoves
{
    private static readonly string[] Lines = ["Hello!", "<color=#FF0000>red</color>", "Where is the next island?"];

    private static readonly string[] News =
    [
        "say <size=90>Ahoy", "small-talk 12", "chat-hang-up", "mail 3", "mail 1 0", "letter evening", "letter harbour", "letter question",
        "message AttackDefense 3", "message InviteReward",
    ];

    /// <summary>The last is a message that has run out in the open window.</summary>
    public override IEnumerable<string> ErrorsOfFaults =>
        ["Operation json is null", "Set mail status errer", $"msgcenter/reward ErrorCode:{(int)pb.ZALT_ERR.EMailMsgNotExist}"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("UI_ChatTip/Bar")),
        (1, Write),
        (1, InGame(() => Do($"server {Chance.Pick(News)}"))),
    ];

    public override void Prepare()
    {
        Do("server set speaker 3");
        if (Chance.Value > 0.3f) return;
        foreach (string command in (string[])["post-on", "activity start changeLog", "activity start bulletinPicture"])
            Do("server " + command);
    }

    private void Write()
    {
        if (!Tap("Foot/Input") || InputField.Focused is null) return;
        Do("type " + Chance.Pick(Lines));
        Do("key enter");
    }
}
