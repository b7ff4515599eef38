namespace Tidewarden.Client;

/// <summary>
/// Which cells of the frame are filled, and which of them with a universal piece. It is kept on the device, by the picture's archive:
/// the server only counts the pieces.
/// </summary>
internal sealed class PuzzleFrame
{
    private const string UniversalSuffix = "_special";

    /// <summary>The archive of the picture.</summary>
    public string Picture { get; set; } = "";

    public List<bool> IsOnFrame { get; } = [.. new bool[PuzzleData.PuzzleSize]];

    /// <summary>The cells that hold universal pieces, from 0, in the order in which they were filled.</summary>
    public List<int> Universal { get; } = [];

    public bool IsFull => IsOnFrame.TrueForAll(filled => filled);

    public static string GetUsePuzzlePrefsKey(string picture, int cell, bool isSpecial) =>
        StringUtils.Format("{0}_{1}{2}", picture, cell, isSpecial ? UniversalSuffix : "");

    public static void ClearUsePuzzlePrefs(string picture)
    {
        for (int cell = 0; cell < PuzzleData.PuzzleSize; cell++)
            Write(picture, cell, isFilled: false, isUniversal: false);
    }

    public void Set(int cell, bool isFilled, bool isUniversal)
    {
        IsOnFrame[cell] = isFilled;
        if (!isUniversal) return;
        Universal.Remove(cell);
        if (isFilled) Universal.Add(cell);
    }

    public void Save(int cell, bool isComplete) => Write(Picture, cell, !isComplete && IsOnFrame[cell], Universal.Contains(cell));

    /// <summary>A picture that comes again may have been left with pieces of an earlier event on it.</summary>
    /// <param name="owned">How many the player has of each piece.</param>
    public void Restore(IReadOnlyList<int> owned)
    {
        Universal.Clear();
        for (int cell = 0; cell < PuzzleData.PuzzleSize; cell++)
        {
            IsOnFrame[cell] = Read(cell, isSpecial: false);
            if (Read(cell, isSpecial: true)) Universal.Add(cell);
            else if (IsOnFrame[cell] && owned.ElementAtOrDefault(cell) < 1)
            {
                IsOnFrame[cell] = false;
                Save(cell, isComplete: false);
            }
        }
    }

    private static void Write(string picture, int cell, bool isFilled, bool isUniversal)
    {
        UserPrefs.SetString(GetUsePuzzlePrefsKey(picture, cell, isSpecial: false), isFilled.ToString());
        UserPrefs.SetString(GetUsePuzzlePrefsKey(picture, cell, isSpecial: true), isUniversal.ToString());
    }

    private bool Read(int cell, bool isSpecial) => UserPrefs.GetString(GetUsePuzzlePrefsKey(Picture, cell, isSpecial)) == bool.TrueString;
}
