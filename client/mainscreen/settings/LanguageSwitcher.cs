namespace Tidewarden.Client;

/// <summary>The settings' list of languages. A confirmed choice signs the player in anew, as some texts come from the server.</summary>
public sealed class LanguageSwitcher : Component
{
    private const int MostRowsShown = 8;
    private const float RowHeight = 52, FrameHeight = 33;

    [Bound] private Dropdown _dropDownLanguage = null!;
    [Bound] private Rect? _imageDropDownBg;

    private List<(string Key, string Name)> _listSupportLanguages = [];
    private int _defaultIndex;

    /// <summary>From "English:English|Thai:ไทย": the entries that are whole and whose language the game has.</summary>
    internal static List<(string Key, string Name)> Parse(string setting) =>
    [
        .. from entry in setting.Split('|')
           let pieces = entry.Split(':')
           where pieces.Length >= 2 && LanguageController.IsLanguageSupported(pieces[0])
           select (pieces[0], pieces[1]),
    ];

    protected override void Awake()
    {
        string served = I18NManager.Instance.GetCurrentLocalizedLanguage();
        string current = served != "" ? served : LanguageController.CurrentLanguage;
        _listSupportLanguages = Parse(DynamicConfig.GetString(DynamicConfigKeys.LanguageSwitch));
        _defaultIndex = Math.Max(0, _listSupportLanguages.FindIndex(language => language.Key == current));

        _imageDropDownBg?.Height = Math.Min(_listSupportLanguages.Count, MostRowsShown) * RowHeight + FrameHeight;
        _dropDownLanguage.Options = _listSupportLanguages.ConvertAll(language => new DropdownOption(language.Name));
        _dropDownLanguage.Interactable = _listSupportLanguages.Count > 1;
        _dropDownLanguage.SetSilently(_defaultIndex);
        _dropDownLanguage.Changed += OnLanguageValueChanged;
    }

    private void OnLanguageValueChanged(int selected)
    {
        if (selected < 0 || selected >= _listSupportLanguages.Count || selected == _defaultIndex) return;
        (string key, string name) = _listSupportLanguages[selected];
        if (key == LanguageController.CurrentLanguage) return;
        CoroutineProxy.Start(UIConfirmOption.Show(Language.GetText("LanguageSwitch.ConfirmString", name), confirmed =>
        {
            if (!confirmed)
            {
                _dropDownLanguage.SetSilently(_defaultIndex);
                return;
            }

            LanguageController.Switch(key);
            LoginMgr.Instance.ReloginByLastLoginType();
        }));
    }
}
