using System.Runtime.CompilerServices;

namespace Tidewarden.Server;

/// <summary>The rows of the table ChatRules, which says what they mean. Times are seconds.</summary>
internal sealed class ChatRules : Feature
{
    public int LongestLine => Rule();
    public int LinesAtOnce => Rule();
    public int RateSeconds => Rule();
    public int RoomLinesKept => Rule();
    public int PrivateLinesKept => Rule();

    public int ReportsADay => Rule();
    public int ReportersToSilence => Rule();
    public int SilenceSeconds => Rule();

    public int TalkMin => Rule();
    public int TalkMax => Rule();
    public int FirstLines => Rule();
    public int QuietSeconds => Rule();
    public int OwnLanguagePercent => Rule();
    public int DeedPercent => Rule();
    public int AnswerMin => Rule();
    public int AnswerMax => Rule();
    public int WriteFirstMin => Rule();
    public int WriteFirstMax => Rule();
    public int WriteFirstADay => Rule();

    public int LettersKept => Rule();
    public int LetterSeconds => Rule();
    public int PostRound => Rule();
    public int EveningHour => Rule();
    public int InvitationsPaid => Rule();
    public int BulletinsADay => Rule();
    public int NoticeSeconds => Rule();

    private int Rule([CallerMemberName] string name = "") =>
        Tables.Rows<Row>("ChatRules").First(row => row.Name.Equals(name, StringComparison.OrdinalIgnoreCase)).Value;

    private sealed record Row(string Name, int Value);
}
