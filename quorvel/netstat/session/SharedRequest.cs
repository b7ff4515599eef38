namespace Quorvel;

/// <summary>One request of a kind at a time: whoever comes while it is under way gets its result instead of sending another.</summary>
internal sealed class SharedRequest(WFLogger logger, string tag, string kind)
{
    private readonly Lock _lock = new();
    private TaskCompletionSource<bool>? _completion;
    private string _subject = "";

    /// <summary>An error goes to the caller who began the request; the others get false.</summary>
    /// <param name="subject">A caller with another one than the request under way gets false at once.</param>
    public async Task<bool> Run(Func<Task<bool>> send, string subject = "")
    {
        var mine = new TaskCompletionSource<bool>();
        TaskCompletionSource<bool> pending;
        lock (_lock)
        {
            if (_completion is null)
            {
                _completion = mine;
                _subject = subject;
            }

            pending = _completion;
            if (_subject != subject)
            {
                logger.Verbose($"{tag} busy {kind}ing another file");
                return false;
            }
        }

        logger.Verbose($"{tag} {(pending == mine ? "create" : "reuse")} {kind} completion source");
        if (pending == mine) await Send(send, mine);
        bool result = await pending.Task;
        logger.Debug($"{tag} async {kind} return: {result}");
        return result;
    }

    private async Task Send(Func<Task<bool>> send, TaskCompletionSource<bool> completion)
    {
        bool result = false;
        try
        {
            result = await send();
        }
        finally
        {
            lock (_lock) _completion = null;
            completion.SetResult(result);
        }
    }
}
