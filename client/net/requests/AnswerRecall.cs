namespace Tidewarden.Client;

/// <summary>
/// Asks the server what has become of a request whose answers were all lost. Whoever sent it then hears the truth: the answer, or that
/// nothing has happened. Only a server that stays silent leaves it open.
/// </summary>
internal sealed class AnswerRecall(WebRequest lost)
{
    private const float Period = 1, LongestQuestion = 3, Patience = 10;

    private readonly double _end = Time.ExactNow + Patience;
    private double _next = Time.ExactNow;
    private WebRequest? _question;

    /// <summary>Null until it has come.</summary>
    public WebRequest? Answer => _question is { Succeeded: true } ? _question : null;

    /// <summary>The server has said that nothing has happened.</summary>
    public bool IsRuledOut => _question is { Status: Recall.NeverCarriedOut };

    /// <summary>The poll: true while it is worth waiting.</summary>
    public bool MoveNext()
    {
        if (_question is { IsDone: false }) return true;
        if (Answer is not null || IsRuledOut || Time.Reached(_end)) return false;
        if (Time.Reached(_next)) Ask();
        return true;
    }

    public void Dispose() => _question?.Dispose();

    private void Ask()
    {
        _next = Time.ExactNow + Period;
        float timeout = (float)Math.Min(LongestQuestion, _end - Time.ExactNow);
        _question = new WebRequest(lost.Method, lost.Url) { Body = lost.Body, Timeout = timeout };
        foreach ((string name, string value) in lost.Headers) _question.Headers[name] = value;
        _question.Headers[Recall.Header] = "1";
        _question.Send();
    }
}
