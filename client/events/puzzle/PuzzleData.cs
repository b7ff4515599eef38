namespace Tidewarden.Client;

/// <summary>The player's puzzle pieces. Their ids count from 1; one that the puzzle does not have changes nothing.</summary>
public sealed class PuzzleData
{
    private readonly HashSet<RedPointType> _markList = [];

    public enum RedPointType { complete, getPiece, tradePiece, canFillWith }

    /// <summary>How many of each piece the player owns. Empty until the puzzle is loaded.</summary>
    public int[] TotalPuzzleList { get; private set; } = [];

    /// <summary>How many of them friends have sent.</summary>
    public int[] FriendPuzzleList { get; private set; } = [];

    public void SetPieceCount(int count) => (TotalPuzzleList, FriendPuzzleList) = (new int[count], new int[count]);

    public bool IsPiece(int id) => id >= 1 && id <= TotalPuzzleList.Length;

    public void AddPuzzle(int id, int count)
    {
        if (IsPiece(id)) TotalPuzzleList[id - 1] += count;
    }

    public void FriendPuzzleChange(int id, int diff)
    {
        if (IsPiece(id)) FriendPuzzleList[id - 1] += diff;
    }

    public bool IsMarked(RedPointType type) => _markList.Contains(type);

    public void MarkRedPoint(RedPointType type, bool on)
    {
        if (on ? _markList.Add(type) : _markList.Remove(type)) ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.Pic);
    }
}
