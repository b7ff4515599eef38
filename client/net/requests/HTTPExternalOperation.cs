using System.Text;
using System.Text.Json;

namespace Tidewarden.Client;

/// <summary>
/// A request to a host other than the game server, such as a payment gateway: no session, cipher, reply code or tip. Card numbers pass
/// here and may come back, so log and statistics get the names of fields only, and the address without its query.
/// </summary>
public class HTTPExternalOperation : IOperation
{
    private const string LogTag = "[HTTPExternalOperation]";

    private readonly Form _wwwForm;
    private readonly int _timeout;
    private readonly bool _useGet;
    private readonly string _urlForLog;
    private WebRequest? _webRequest;
    private JsonObject? _jsonData;
    private double _requestStartTime;
    private float _duration;
    private bool _needRetry;
    private bool _isDone;

    /// <summary>Sends at once.</summary>
    /// <param name="timeout">Of each attempt; only the whole seconds count.</param>
    /// <param name="needRetry">A failed attempt is repeated once.</param>
    /// <param name="useGetType">The form goes into the address, not into a body.</param>
    public HTTPExternalOperation(string url, Form? wwwForm, float timeout, bool needRetry = false, bool useGetType = false)
    {
        _wwwForm = wwwForm ?? [];
        _timeout = (int)timeout;
        _needRetry = needRetry;
        _useGet = useGetType;
        _urlForLog = url.Split('?', '#')[0];
        Url = useGetType && _wwwForm.Encode() is { Length: > 0 } query ? $"{url}?{Encoding.UTF8.GetString(query)}" : url;
        SendRequest();
    }

    public string Url { get; }

    /// <summary>Always 0: a foreign host's codes are the caller's business.</summary>
    public int ErrorCode => 0;

    /// <summary>Whether the last attempt ran out of time.</summary>
    public bool IsTimeout { get; private set; }

    /// <summary>Reading this also polls the transfer, by <see cref="MoveNext"/>.</summary>
    public bool IsDone => !MoveNext();

    public string Text => _webRequest is { Succeeded: true } ? _webRequest.Text : "";

    /// <summary>Why the transfer failed; empty when it did not.</summary>
    public string Error => NetUtils.ErrorOf(_webRequest, IsTimeout);

    /// <summary>Null after a failed transfer, and for a reply that is no JSON object.</summary>
    public JsonObject? GetJsonData() => _jsonData;

    /// <summary>True also while the transfer runs without an error.</summary>
    public bool IsRequestSuccess() => NetUtils.IsWebRequestSuccess(_webRequest);

    public void Dispose() => CleanUpRequest();

    public void CleanUpRequest()
    {
        _webRequest?.Dispose();
        _webRequest = null;
    }

    /// <summary>The poll: true while the caller must go on waiting.</summary>
    public virtual bool MoveNext()
    {
        if (_isDone) return false;
        _duration = (float)(Time.ExactNow - _requestStartTime);
        if (_webRequest is { Succeeded: true })
        {
            OnRequestFinish();
            Debug.LogFormat("{0} Request done) url={1}", LogTag, _urlForLog);
            return false;
        }

        IsTimeout = Time.Reached(_requestStartTime + _timeout);
        if (!IsTimeout && IsRequestSuccess()) return true;
        if (!_needRetry)
        {
            OnRequestFinish();
            return false;
        }

        Debug.LogErrorFormat("{0} Retry: url={1},\nerror={2}, cost={3}s", LogTag, _urlForLog, Error, _duration);
        _needRetry = false;
        CleanUpRequest();
        SendRequest();
        return true;
    }

    private static string Masked(IEnumerable<string> names) => string.Join('\n', names.Select(name => $"{name}={Redactor.Mask}"));

    private void SendRequest()
    {
        IsTimeout = false;
        _requestStartTime = Time.ExactNow;
        _webRequest = _useGet ? WebRequest.Get(Url) : WebRequest.Post(Url, _wwwForm.Encode());
        if (!_useGet) _webRequest.Headers["Content-Type"] = Form.ContentType;
        _webRequest.Timeout = _timeout;
        _webRequest.Send();
        if (Debug.enabled)
            Debug.LogFormat("{0} Send request, url={1}\n{2}\n", LogTag, _urlForLog, Masked(_wwwForm.Select(field => field.Key)));
    }

    private void OnRequestFinish()
    {
        _isDone = true;
        if (_webRequest is not { Succeeded: true })
        {
            _webRequest?.Abort();
            QuorvelNetworkReporter.Instance.ReportSCAPICallFail(_urlForLog);
            return;
        }

        ParseReply();
        QuorvelNetworkReporter.Instance.ReportSCAPICallSuccess(_urlForLog, _webRequest.DownloadedBytes, _duration);
        EventCenter.Invoke(EventNames.RequestSuccess);
    }

    private void ParseReply()
    {
        try
        {
            _jsonData = JsonNode.Parse(Text, documentOptions: JsonUtils.Options) as JsonObject;
            if (Debug.enabled && _jsonData is not null)
                Debug.LogFormat("{0}:\n{1}", LogTag, Masked(_jsonData.Select(member => member.Key)));
        }
        catch (JsonException failure)
        {
            // The exception's own message quotes the reply.
            Debug.LogErrorFormat("[{0}] Exception on parsing rspdata from {1}:{2}\n{3}",
                LogTag, _urlForLog, $"{Text.Length} characters", $"No JSON in line {failure.LineNumber}, at {failure.BytePositionInLine}");
        }
    }
}
