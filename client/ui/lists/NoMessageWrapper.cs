namespace Tidewarden.Client;

/// <summary>Stands where an empty list shows its placeholder. It begins switched off; the list's window switches it on.</summary>
public sealed class NoMessageWrapper : Component
{
    [Bound] public PictureType pictureType;
    [Bound] public ColorType colorType;
    [Bound] public string languageKey = "";

    private GameAssetRequest? _request;
    private NoMessage? _noMessage;
    private bool _loaded;

    public enum PictureType { Envelope, Role }

    public enum ColorType { Brown, Dark, Orange }

    public string Message { get; set; } = "";

    public void SetText(string text)
    {
        Message = text;
        SetText();
    }

    public void SetText() => _noMessage?.Refresh(this);

    protected override void Awake()
    {
        if (languageKey != "" && Message == "") Message = Language.GetText(languageKey);
        Node.SetActive(false);
    }

    // Switching off ends the load's routine, so every switching on takes it up again.
    protected override void OnEnable()
    {
        if (!_loaded) Run(Load());
    }

    protected override void OnDestroy() => _request?.Unload();

    private IEnumerator Load()
    {
        yield return null;
        yield return _request ??= GameAssets.LoadAsync<Template>("NoMessage/NoMessage");
        _loaded = true;
        _noMessage = _request.As<Template>()?.Instantiate<NoMessage>(Node);
        SetText();
    }
}
