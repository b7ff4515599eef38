namespace Tidewarden.Client;

/// <summary>Fills an image with the icon of a property that the template names.</summary>
public sealed class PropertyIcon : Component
{
    [Bound] private string _propertyKey = "";
    [Bound] private int _subKey = 0;
    [Bound] private Image _propertyImage = null!;

    protected override void Start() => Run(PropertyUtils.SetPropertyIcon(_propertyImage, _propertyKey, _subKey));
}
