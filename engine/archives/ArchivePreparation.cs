namespace Tidewarden.Engine;

/// <summary>The assets of an archive being read and prepared by other threads. A routine can yield it.</summary>
internal sealed class ArchivePreparation(Func<List<IPreparable>> begin, Func<bool> isWanted) : IOperation
{
    private readonly BackgroundWork<List<IPreparable>> _work = Background.Run(begin);

    private bool _isDone;

    public bool IsDone => _isDone = _isDone || !isWanted() || _work.IsDone && _work.Result.TrueForAll(static asset => asset.Prepare());
}
