namespace Tidewarden.Server;

/// <summary>
/// The last answers that changed something, so that a request which comes twice happens once. A player's are saved in the
/// request's own transaction and outlive a kill. Those to sign-ins hold session keys, and so stay in memory.
/// </summary>
internal sealed class AnswerMemory(Database database)
{
    public const int Nobody = 0;

    // A client repeats a request, or asks what became of it, within half a minute. Even auto spin with five builders sends far fewer in that time.
    private const int Kept = 128;

    // Forgetting one with every request would double the pages that each commit writes.
    private const int ForgottenAtOnce = 32;

    private readonly Queue<(byte[] Digest, byte[] Answer)> _signIns = new();

    /// <summary>Null for a request that is not known, and empty for one that must not be carried out any more.</summary>
    public byte[]? Find(int uid, byte[] digest) => uid == Nobody
        ? _signIns.FirstOrDefault(entry => entry.Digest.AsSpan().SequenceEqual(digest)).Answer
        : database.Bytes("SELECT answer FROM answers WHERE uid = $1 AND digest = $2", uid, digest);

    public void Remember(int uid, byte[] digest, byte[] answer, Action<Action> afterCommit)
    {
        if (uid == Nobody)
        {
            afterCommit(() =>
            {
                _signIns.Enqueue((digest, answer));
                if (_signIns.Count > Kept) _signIns.Dequeue();
            });
            return;
        }

        long serial = database.Number("SELECT max(serial) FROM answers WHERE uid = $1", uid) + 1;
        database.Run("INSERT INTO answers VALUES ($1, $2, $3, $4)", uid, serial, digest, answer);
        if (serial % ForgottenAtOnce == 0)
            database.Run("DELETE FROM answers WHERE uid = $1 AND serial <= $2", uid, serial - Kept);
    }
}
