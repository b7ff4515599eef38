namespace Tidewarden.Client;

internal interface II18NConfRetriever
{
    /// <summary>
    /// Fetches a file and hands over what <paramref name="read"/>, on another thread, makes of it. Null from
    /// <paramref name="read"/> says that the file is of no use; null for <paramref name="onComplete"/> that there is none.
    /// </summary>
    IEnumerator Retrive<T>(string resourcePath, Func<byte[], T?> read, Action<T?> onComplete) where T : class;
}

internal static class I18NConfRetrieveFactory
{
    public static II18NConfRetriever? GetRetriever(string type) =>
        type == I18NConstDefine.I18NRetrieverType_Http ? new I18NConfRetriever_HTTP(I18NConstDefine.HttpRetryTimes) : null;

    public static IEnumerator RetrieveData<T>(string path, string type, Func<byte[], T?> read, Action<T?> onFinish) where T : class
    {
        if (GetRetriever(type) is { } retriever)
        {
            yield return retriever.Retrive(path, read, onFinish);
            yield break;
        }

        Debug.LogError("[I18NResourceRetrieverFactory] not soppurted retrieverType:" + type);
        onFinish(null);
    }
}

/// <param name="retryTimes">Attempts after the first.</param>
internal sealed class I18NConfRetriever_HTTP(int retryTimes) : II18NConfRetriever
{
    private readonly int _retryTimes = Math.Max(0, retryTimes);

    public IEnumerator Retrive<T>(string resourcePath, Func<byte[], T?> read, Action<T?> onComplete) where T : class
    {
        string url = I18NUrlProcessor.ReplaceWildcard(resourcePath);
        T? result = null;
        for (int attempt = 0; attempt <= _retryTimes; attempt++)
        {
            bool isWhole = false;
            T? ReadIfWhole(byte[] body)
            {
                isWhole = PublishedFile.Matches(url, body);
                return isWhole ? read(body) : null;
            }

            var download = new CachedDownload<T>(url, ReadIfWhole, DownloadHelper.RequestDataTimeoutSecond);
            yield return download.Run();
            result = download.Result;
            if (isWhole && download.Body is not null) break; // even if it is of no use: the same file would come again
            Debug.LogError("[I18NResourceRetriever_HTTP] Failed: path = " + url);
        }
        onComplete(result);
    }
}
