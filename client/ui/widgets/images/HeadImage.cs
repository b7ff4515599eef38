using System.Globalization;

namespace Tidewarden.Client;

/// <summary>A player's head on the image of its node: a built-in one ("head/7") or a picture from a web address.</summary>
public sealed class HeadImage : Component, IMeshEffect
{
    /// <summary>The width at which the loading mark has its own size.</summary>
    public const float DefaultSize = 78;
    public const string DefaultHeadPrefix = "head/";
    public const int DefaultHeadId = 2;
    public const int NpcHeadId = 27;
    public const string NoviceGuideEnemy = "head/29";

    private const int RoundSides = 40;

    /// <summary>Cuts a downloaded picture round. Built-in heads keep their ears.</summary>
    [Bound] public bool round = true;

    /// <summary>Keeps a downloaded picture out of the heads' cache on disk.</summary>
    [Bound] public bool doNotCache;

    private bool _hasLoadSuccess;
    private bool _isCutRound;
    private Action? _loadedCallback;
    private Node? _loading;

    /// <summary>What is shown or loading. Setting it loads nothing.</summary>
    public string Url { get; set; } = "";

    public Image Image => field ??= Node.Require<Image>();

    /// <summary>The built-in head if the number is above 0, else the address.</summary>
    public void SetHead(int headId, string? url, Action? cb = null) => SetHead(headId > 0 ? DefaultHeadPrefix + headId : url, cb);

    /// <param name="cb">Called once the head shows; never when its download fails, which leaves the default head.</param>
    public void SetHead(string? url, Action? cb = null)
    {
        _loading?.SetActive(false);
        if (string.IsNullOrEmpty(url)) url = DefaultHeadPrefix + DefaultHeadId;
        if (_hasLoadSuccess && Url == url)
        {
            cb?.Invoke();
            return;
        }

        // Withdrawn for a built-in head too: the picture of a row's former player must not arrive on top of it.
        HeadImageDownload.UnRegisterLoadedCallback(Url, ImageLoadFinished);
        Url = url;
        _loadedCallback = cb;
        _hasLoadSuccess = false;
        Image.Enabled = true;
        if (IsWebAddress(url))
        {
            HeadImageDownload.Instance.GetImageFromUrl(url, doNotCache, OnDownload, ImageLoadFinished);
        }
        else if (Global.GetHead(BuiltInId(url)) is { } head)
        {
            Finish(head, cutRound: false);
        }
    }

    public void ShowLoading()
    {
        _loading ??= Global.Assets.ImageLoadingPrefab?.Instantiate(Node);
        _loading?.SetActive(true);
        _loading?.LocalScale = new Vector3(Rect.Width / DefaultSize);
    }

    public bool IsUsingRoundMaterial() => _isCutRound;

    /// <summary>Replaces the picture's square by the disc in it, with a rim one pixel wide that fades out.</summary>
    void IMeshEffect.Modify(QuadMesh mesh)
    {
        if (!_isCutRound || mesh.Count != 1) return;
        QuadCorner low = mesh.Corners[0], high = mesh.Corners[2];
        Texture texture = mesh.Texture;
        float solid = 1 - 2 / Math.Max(2, Rect.Width * Screen.PixelsPerPoint);
        mesh.Clear();
        mesh.Texture = texture;
        for (int i = 0; i < RoundSides; i++)
        {
            mesh.Add(Corner(i, 0, 1), Corner(i, solid, 1), Corner(i + 1, solid, 1), Corner(i, 0, 1));
            mesh.Add(Corner(i, solid, 1), Corner(i, 1, 0), Corner(i + 1, 1, 0), Corner(i + 1, solid, 1));
        }

        QuadCorner Corner(int side, float radius, float alpha)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * side / RoundSides);
            Vector2 share = (Vector2.One + new Vector2(cos, sin) * radius) / 2;
            Vector3 position = Vector3.Lerp(low.Position, high.Position, new Vector3(share, 0));
            return new QuadCorner(position, Vector2.Lerp(low.Uv, high.Uv, share), low.Color.WithAlpha(alpha));
        }
    }

    protected override void OnDestroy() => HeadImageDownload.UnRegisterLoadedCallback(Url, ImageLoadFinished);

    /// <summary>Whether the head is a picture to be downloaded.</summary>
    internal static bool IsWebAddress(string url) => Begins(url, "http://") || Begins(url, "https://");

    private static bool Begins(string url, string prefix) => url.StartsWith(prefix, StringComparison.OrdinalIgnoreCase);

    private static int BuiltInId(string url) =>
        Begins(url, DefaultHeadPrefix) && int.TryParse(url.AsSpan(DefaultHeadPrefix.Length), CultureInfo.InvariantCulture, out int id)
            ? id
            : DefaultHeadId;

    private void OnDownload() => Put(Global.GetHead(DefaultHeadId), cutRound: false);

    private void ImageLoadFinished(Texture texture)
    {
        if (IsDestroyed) return;
        _loading?.SetActive(false);
        Finish(new Sprite(texture), round);
    }

    private void Finish(Sprite picture, bool cutRound)
    {
        Put(picture, cutRound);
        _hasLoadSuccess = true;
        Action? callback = _loadedCallback;
        _loadedCallback = null;
        callback?.Invoke();
    }

    private void Put(Sprite? picture, bool cutRound)
    {
        _isCutRound = cutRound;
        Image.Sprite = picture;
        Image.MarkChanged();
    }
}
