namespace Tidewarden.Server;

/// <summary>The rows of the table ChatRules, which says what they mean. Times are seconds.</summary>
internal sealed class ChatRules() : RuleTable("ChatRules")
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
    public int OwnWordPercent => Rule();
    public int TimeOfDayPercent => Rule();
    public int DeedPercent => Rule();
    public int StoriesADay => Rule();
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
}
