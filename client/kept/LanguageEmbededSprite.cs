namespace Tidewarden.Client;

/// <summary>A picture whose template names one sprite for each language. The first serves the languages that it leaves out.</summary>
public sealed class LanguageEmbededSprite : Component
{
    [Bound] private bool _setNativeSize;
    [Bound] private List<string>? _listTextMap;
    [Bound] private List<Sprite?>? _listSpriteMap;

    protected override void Start()
    {
        if (Node.Get<Image>() is not { } image || _listTextMap is null || _listSpriteMap is null) return;
        Sprite? own = _listTextMap.Zip(_listSpriteMap)
            .FirstOrDefault(pair => pair.First == LanguageController.CurrentLanguage && pair.Second is not null).Second;
        if (_listSpriteMap.Count > 0) image.Sprite = own ?? _listSpriteMap[0];
        if (_setNativeSize) image.SetNativeSize();
    }
}
