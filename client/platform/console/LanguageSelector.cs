namespace Tidewarden.Client;

/// <summary>The debug console's list of languages. A choice is stored and ends the program, so the next start is wholly in that language.</summary>
public sealed class LanguageSelector : Component
{
    [Bound] private Dropdown _languageDrop = null!;
    [Bound] private Button _closeButton = null!;

    public void OnClose()
    {
        Node.Destroy();
        GameDebuger.Instance?.CloseLangSelector();
    }

    protected override void Awake()
    {
        Node.KeptAcrossScenes = true;
        List<string> names = [.. LanguageController.SupportedLanguageList];
        _languageDrop.Options = names.ConvertAll(name => new DropdownOption(name));
        _languageDrop.SetSilently(names.IndexOf(LanguageController.CurrentLanguage));
        _closeButton.Clicked += OnClose;
    }

    protected override void OnEnable() => _languageDrop.Changed += Choose;

    protected override void OnDisable() => _languageDrop.Changed -= Choose;

    private static void Choose(int index)
    {
        LanguageController.CurrentLanguage = LanguageController.SupportedLanguageList[index];
        Utils.QuitGame();
    }
}
