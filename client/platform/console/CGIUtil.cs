namespace Tidewarden.Client;

/// <summary>Tells testers in a corner of the screen which server is in use.</summary>
public sealed class CGIUtil : Component
{
    private static CGIUtil? s_instance;

    private Node? _label;

    public static void UpdateCgiText() => s_instance.Alive()?.SetupCgiText();

    protected override void Awake()
    {
        s_instance = this;
        SetupCgiText();
    }

    protected override void OnDestroy() => GameDebuger.DestroyGo(_label);

    private void SetupCgiText()
    {
        string host = GameSettings.Instance.GetInUseServerHost();
        if (host == "")
        {
            Destroy();
            return;
        }

        _label ??= GameDebuger.GetInstance().InstGameobject("HostLabel", setParent: true);
        _label?.Require<Text>("Host").Value = host;
    }
}
