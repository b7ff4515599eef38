using Microsoft.AspNetCore.Http;

namespace Tidewarden.Server;

/// <summary>Serves the published files, and nothing outside their folder.</summary>
internal sealed class ContentHost(string folder)
{
    public const string Root = "cdn/";

    /// <param name="path">Begins with <see cref="Root"/>.</param>
    public FileInfo? Find(string path)
    {
        if (path.Contains('\0')) return null;
        path = path.Replace("/AssetBundles/iOS/", "/AssetBundles/Android/"); // one set of archives serves both
        var file = new FileInfo(Path.GetFullPath(Path.Join(folder, path.AsSpan(Root.Length))));
        return file.FullName.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal) && file.Exists ? file : null;
    }

    public static Task Send(HttpContext http, FileInfo file)
    {
        http.Response.ContentLength = file.Length;
        http.Response.ContentType = file.Extension switch
        {
            ".html" => "text/html; charset=utf-8",
            ".css" => "text/css",
            ".txt" => "text/plain; charset=utf-8",
            ".json" => "application/json",
            ".png" => "image/png",
            _ => "application/octet-stream",
        };
        return http.Response.SendFileAsync(file.FullName, http.RequestAborted);
    }
}
