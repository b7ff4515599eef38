namespace Tidewarden.Client;

/// <summary>The names under which the race's model, windows and entry talk to each other on the event bus.</summary>
public static class UnionCompetitionInnerEvents
{
    private const string Prefix = "UnionCompetitionInnerEvents.";

    public const string WantExit = Prefix + nameof(WantExit);
    public const string PrepareToExit = Prefix + nameof(PrepareToExit);
    public const string ShowBeCaptainNotify = Prefix + nameof(ShowBeCaptainNotify);

    /// <summary>With true while frames are missing or the line is being made again.</summary>
    public const string NetworkBuzyStateChanged = Prefix + nameof(NetworkBuzyStateChanged);

    public const string SuggestReenterOnNetworkInterrupted = Prefix + nameof(SuggestReenterOnNetworkInterrupted);
}
