namespace Tidewarden.Content;

/// <summary>The output folder. Only what changed is written, each file as a whole, and what is no longer made is removed last.</summary>
internal sealed class Output
{
    private static readonly string[] Folders = ["packed", "host", "server"];

    private readonly string _folder;
    private readonly Dictionary<string, string> _before = [];
    private readonly SortedDictionary<string, string> _now = new(StringComparer.Ordinal);

    public Output(string folder)
    {
        _folder = folder;
        if (!File.Exists(ListPath)) return;
        foreach (string[] parts in File.ReadLines(ListPath).Select(line => line.Split(' ', 2)))
            _before[parts[^1]] = parts[0];
        File.Delete(ListPath); // if this build is cut short, the list would no longer be true
    }

    private string ListPath => Path.Combine(_folder, "written.txt");

    public void Write(string path, Blob data) => Write(path, data.Hash, stream => stream.Write(data.Read()));

    /// <summary>Writes <c>name-md5</c> and the ending into a folder of the content host, and returns that file name.</summary>
    public string Publish(string folder, string name, string ending, Blob data)
    {
        string fileName = $"{name}-{data.Hash}{ending}";
        Write($"host/{folder}/{fileName}", data);
        return fileName;
    }

    public void Write(string path, string hash, Action<Stream> write)
    {
        lock (_now)
        {
            if (!_now.TryAdd(path, hash)) return;
        }
        string fullPath = Path.Combine(_folder, path);
        if (_before.GetValueOrDefault(path) == hash && File.Exists(fullPath)) return;
        try
        {
            SafeFile.Write(fullPath, write, forAll: true);
        }
        catch (Exception e) when (SafeFile.IsInUse(e) && File.Exists(fullPath))
        {
            throw new ContentException(fullPath, 0, "it cannot be replaced while the game has it open; close the game, and build again");
        }
    }

    public void Finish()
    {
        foreach (string file in Folders.SelectMany(folder => Files.Below(Path.Combine(_folder, folder))))
            if (!_now.ContainsKey(Files.Relative(_folder, file))) File.Delete(file);
        File.WriteAllLines(ListPath, _now.Select(file => $"{file.Value} {file.Key}"));
    }

    /// <summary>True when every file of the last build is still there.</summary>
    public static bool IsWhole(string folder)
    {
        string list = Path.Combine(folder, "written.txt");
        return File.Exists(list) && File.ReadLines(list).All(line => File.Exists(Path.Combine(folder, line.Split(' ', 2)[^1])));
    }
}
