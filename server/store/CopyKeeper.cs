namespace Tidewarden.Server;

/// <summary>Keeps the day's copy of the saved game fresh while it is played, and when it ends.</summary>
internal sealed class CopyKeeper : Feature, IKeepsPace, IListener<ServerStarted>, IDisposable
{
    private const int FirstAfter = 60, Between = 300;

    private long _dueAt;

    public void On(ServerStarted news) => _dueAt = Clock.Now + FirstAfter;

    public void CatchUp()
    {
        if (Clock.Now < _dueAt) return;
        _dueAt = Clock.Now + Between;
        Keep(Game.BetweenTransactions);
    }

    public void Dispose()
    {
        if (_dueAt > 0) Keep(static part => part());
    }

    /// <summary>Without room for a copy the game goes on: the player hears of a full disk from the game itself.</summary>
    private void Keep(Action<Action> inTurn)
    {
        if (Game.Options.DataFolder is not { } folder) return;
        try
        {
            if (!new SavedCopies(folder).KeepDay(Game.Database, Clock.Today, inTurn))
                Complain("it came out damaged. The disk may be failing.");
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException or DatabaseException)
        {
            Complain(failure.Message);
        }
    }

    /// <summary>Each time, and also while the server stops: whoever counts on the copies must not believe that there is a new one.</summary>
    private void Complain(string reason) => Game.Options.Log(ServerLogLevel.Error, $"No copy of the saved game could be made: {reason}");
}
