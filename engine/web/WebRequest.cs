using System.Diagnostics;
using System.Text;

namespace Tidewarden.Engine;

/// <summary>
/// One transfer: <c>yield return request.Send()</c>. Its outcome changes only at the start of a frame or by <see cref="Abort"/>, never
/// between two reads. Addresses are http, https, or "file://" followed by a plain path.
/// </summary>
public sealed class WebRequest(string method, string url) : IOperation, IDisposable
{
    private const string FilePrefix = "file://";

    private readonly CancellationTokenSource _abort = new();
    private Task<WebAnswer>? _transfer;
    private WebAnswer? _answer;
    private bool _takesRealTime;
    private long _sentAtTimestamp;
    private double _sentAt;
    private long _downloaded;
    private long _expected;

    /// <summary>Raised once, however the transfer ends.</summary>
    public event Action<WebRequest>? Completed;

    public string Method => method;
    public string Url => url;
    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Sent as it is; there is no "Content-Type" unless one is among the headers.</summary>
    public byte[]? Body { get; set; }

    /// <summary>Game seconds for the whole transfer; 0 for no limit.</summary>
    public float Timeout { get; set; }

    public bool IsDone { get; private set; }

    /// <summary>Done, and neither kind of error.</summary>
    public bool Succeeded => IsDone && Error.Length == 0;

    /// <summary>Ended without an answer: no connection, time-out or abort.</summary>
    public bool IsNetworkError => IsDone && _answer is null;

    public bool IsHttpError => Status >= 400;
    public bool TimedOut { get; private set; }

    /// <summary>Empty while it runs and when it succeeded.</summary>
    public string Error { get; private set; } = "";

    /// <summary>The response code; 0 without an answer.</summary>
    public int Status => _answer?.Status ?? 0;

    /// <summary>The body of the answer, also of an error answer; empty without one.</summary>
    public byte[] Bytes => _answer?.Body ?? [];

    public string Text => Encoding.UTF8.GetString(Bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Bytes.AsSpan(3) : Bytes);
    public long DownloadedBytes => _answer?.Body.Length ?? Volatile.Read(ref _downloaded);

    /// <summary>0 to 1. Stays 0 until the end when the server names no length.</summary>
    public float Progress =>
        _answer is not null ? 1
        : _expected > 0 ? Math.Min(1, DownloadedBytes / (float)_expected)
        : 0;

    public static WebRequest Get(string url) => new("GET", url);

    public static WebRequest Post(string url, byte[]? body = null) => new("POST", url) { Body = body };

    /// <summary>Starts the transfer. Never throws for a bad address: that is a network error in the next frame.</summary>
    public WebRequest Send()
    {
        if (_transfer is not null || IsDone) throw new InvalidOperationException("A web request is sent only once.");
        _sentAt = Time.ExactNow;
        _sentAtTimestamp = Stopwatch.GetTimestamp();
        try
        {
            _transfer = StartTransfer();
        }
        catch (Exception e)
        {
            _transfer = Task.FromException<WebAnswer>(e);
        }
        Web.Add(this);
        return this;
    }

    /// <summary>Ends it at once as a network error. Does nothing when it is done.</summary>
    public void Abort() => Fail("Request aborted");

    /// <summary>Aborts it if it still runs. An answer stays readable.</summary>
    public void Dispose() => Abort();

    /// <summary>For transports, from any thread.</summary>
    public void ReportProgress(long downloaded, long expected)
    {
        Volatile.Write(ref _expected, expected);
        Volatile.Write(ref _downloaded, downloaded);
    }

    internal void PickUp()
    {
        if (IsDone) return;
        Await();

        if (_transfer!.IsCompletedSuccessfully)
        {
            _answer = _transfer.Result;
            Finish(IsHttpError ? $"HTTP {Status}" : "");
        }
        else if (_transfer.IsCompleted)
        {
            Fail(Web.ErrorOf(_transfer));
        }
        else if (Timeout > 0 && Time.Reached(_sentAt + Timeout))
        {
            TimedOut = true;
            Fail("Request timeout");
        }
    }

    internal void Await()
    {
        if (!IsDone && _takesRealTime) Web.Await(_transfer!, _sentAtTimestamp, Web.Patience, this);
    }

    /// <summary>Blocks until it has ended if it was sent in this frame.</summary>
    internal void AwaitIfNew(long startTimestamp, TimeSpan limit)
    {
        if (!IsDone && _takesRealTime && _sentAt == Time.ExactNow) Web.Await(_transfer!, startTimestamp, limit, this);
    }

    /// <summary>Ends it without telling anybody: its listeners belong to a world that is gone.</summary>
    internal void Drop()
    {
        Completed = null;
        Abort();
    }

    private Task<WebAnswer> StartTransfer()
    {
        foreach ((string name, string value) in Headers)
            if (name.AsSpan().ContainsAny("\r\n") || value.AsSpan().ContainsAny("\r\n"))
                throw new FormatException("A header holds a line break");

        bool isFile = url.StartsWith(FilePrefix, StringComparison.Ordinal);
        _takesRealTime = isFile || Web.Transport.TakesRealTime;
        if (!isFile) return Web.Transport.Send(this, _abort.Token);
        return OtherThreads.Run(() => new WebAnswer(200, File.ReadAllBytes(url[FilePrefix.Length..])));
    }

    private void Fail(string error)
    {
        if (IsDone) return;
        _abort.Cancel();
        Finish(error);
    }

    private void Finish(string error)
    {
        Error = error;
        IsDone = true;
        _abort.Dispose();
        Web.Tell(Completed, this);
    }
}
