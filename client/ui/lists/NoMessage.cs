using static Tidewarden.Client.NoMessageWrapper;

namespace Tidewarden.Client;

/// <summary>The placeholder of an empty list: a picture, and perhaps some words.</summary>
public sealed class NoMessage : Component
{
    private const float EnvelopeTextSize = 48;
    private const float RoleTextSize = 32;

    [Bound] private Text _text = null!;
    [Bound] private Image _img = null!;

    public void Refresh(NoMessageWrapper wrapper)
    {
        _img.Sprite = Global.Assets.noMessage?.Get(wrapper.pictureType.ToString().ToLowerInvariant() + wrapper.colorType);
        _img.SetNativeSize();
        _text.Node.SetActive(!string.IsNullOrEmpty(wrapper.Message));
        _text.Value = wrapper.Message;
        _text.Size = wrapper.pictureType == PictureType.Envelope ? EnvelopeTextSize : RoleTextSize;
        _text.Color = wrapper.colorType switch
        {
            ColorType.Brown => Color.Hex(0x947C5B),
            ColorType.Dark => Color.Hex(0x3E5A56),
            ColorType.Orange => Color.Hex(0x7E2F07),
            _ => Color.White,
        };
    }

    protected override void Awake() => _text.Node.SetActive(false);
}
