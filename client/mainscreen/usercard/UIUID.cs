namespace Tidewarden.Client;

/// <summary>Shows the player's own number; its button copies it.</summary>
public sealed class UIUID : Component
{
    [Bound] private Text _uidText = null!;
    [Bound] private Button? _btn = null;

    protected override void Awake() => _btn?.Clicked += () => Utils.CopyStrToClipboard(_uidText.Value);

    protected override void OnEnable() => _uidText.Value = $"{Global.userData.uid}";
}
