using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Client;

/// <summary>Where files lie on the device, and pictures on the content host.</summary>
public static class PathUtils
{
    extension(Utils)
    {
        public static string LocalFilePrefix => Config.FileSchemePrefix;

        /// <summary>The place for files that other programs may read; a desktop has only the data folder.</summary>
        public static string AndroidSDCardPath => Utils.IsAndroid ? DataFolder.Path : "";

        public static string GetStreamingAssetsReadPath(string path) => Utils.IsAndroid ? path : Utils.LocalFilePrefix + path;

        /// <summary>Whether the path lies in the content that came with the program.</summary>
        public static bool IsStreamingAssetPath(string path) => path.StartsWith(ContentFolders.Packed, StringComparison.Ordinal);

        /// <summary>Makes a folder of the data folder.</summary>
        public static void EnsureFolderExist(string folderName) => FileEx.EnsureDirectoryExist(GetFolderPath(folderName));

        public static void CheckDirectory(string path) => FileEx.EnsureDirectoryExist(path);

        /// <summary>Where a download of that name or address is kept: in a folder of the data folder, under the name's MD5.</summary>
        public static string ConvertFileNameToLocalPath(string folderName, string fileName) =>
            $"{GetFolderPath(folderName)}/{FileNameToMD5(fileName)}";

        public static bool IsFileExist(string folderName, string fileName) =>
            File.Exists(Utils.ConvertFileNameToLocalPath(folderName, fileName));

        /// <summary>Puts a localised archive's folder in front of its name, so that equal names in different folders stay apart.</summary>
        public static string HandleI18NResBundleName(string path)
        {
            int start = path.IndexOf(Utils.I18NBundleNamePrefix, StringComparison.Ordinal);
            if (start < 0) return path;
            string[] parts = path[start..].Split('/');
            parts[^1] = $"{parts[^2]}_{parts[^1]}";
            return path[..start] + string.Join('/', parts);
        }

        public static string GetCdnImageUrl(string imageName, string directory, bool noCdnUrl = false) =>
            (noCdnUrl ? "" : Global.CdnUrl) + directory + imageName;

        public static string GetCdnImageUrlByI18N(string key, string directory) => LocalisedImage(key, directory, noCdnUrl: false);

        public static string GetI18NImageUrl(string key, string directory) => LocalisedImage(key, directory, noCdnUrl: true);

        public static string GetSharePicUrl(object shareType) =>
            $"{Global.CdnUrl}img/{Global.userData.feedTag}{Language.GetText($"Feed.{shareType}.picture")}";

        /// <summary>Fetches a head picture ahead of need; what is no web address is ignored.</summary>
        public static void LoadHeadImage(string? url)
        {
            if (url != null && HeadImage.IsWebAddress(url))
                HeadImageDownload.Instance.GetImageFromUrl(url, dontCache: false, onDownload: null, onLoaded: null);
        }
    }

    private static string GetFolderPath(string folderName) => $"{DataFolder.Path}/{folderName}";

    /// <summary>The first digest of a process loads the system's library for it.</summary>
    [WarmUp]
    private static void WarmUp() => FileNameToMD5("");

    private static string FileNameToMD5(string fileName) => Convert.ToHexString(MD5.HashData(Encoding.ASCII.GetBytes(fileName)));

    // An entry that begins with the content host has its folder in it already.
    private static string LocalisedImage(string key, string directory, bool noCdnUrl)
    {
        string entry = I18NManager.Instance.QueryCdnImageUrl(key) ?? "";
        string name = entry.Replace(I18NUrlProcessor.PlaceHolder_CdnUrl, "");
        return Utils.GetCdnImageUrl(name, name == entry ? directory : "", noCdnUrl);
    }
}
