namespace Tidewarden.Client;

/// <summary>The row of the bar's five buttons. Taps, swipes and jumps all end in its <see cref="SelectedIndex"/>.</summary>
public sealed class NavigationGroup : Component
{
    private const int Nothing = (int)NavigationPageIndex.None;

    [Bound] private Template _buttonNormalPrefab = null!;
    [Bound] private Template _buttonWheelPrefab = null!;
    [Bound] private Template _buttonBuildPrefab = null!;
    [Bound] private Template _buttonGuardCardPrefab = null!;
    [Bound] private Sprite[] _iconArr = [];

    private readonly List<NavigationButtonBase> _buttons = [];
    private int _selectedIndex = Nothing;

    public Action<int>? OnChanged { get; set; }

    public IReadOnlyList<NavigationButtonBase> Buttons => _buttons;

    /// <summary>An index without a button selects nothing.</summary>
    public int SelectedIndex
    {
        get => _selectedIndex;
        set
        {
            if (value < 0 || value >= _buttons.Count) value = Nothing;
            if (value == _selectedIndex)
            {
                EventCenter.Invoke(EventNames.OnClickCurrentSelectTabAgain, value);
                return;
            }

            int last = _selectedIndex;
            _selectedIndex = value;
            NavigationMgr.Instance.SetCurrentPage(value);
            for (int i = 0; i < _buttons.Count; i++)
                _buttons[i].HandleSelect(i == _selectedIndex, i == last, _selectedIndex == (int)NavigationPageIndex.Wheel);
            OnChanged?.Invoke(_selectedIndex);
        }
    }

    public void Report(int selectIndex)
    {
        ReportEntranceClickModuleID entrance = (NavigationPageIndex)selectIndex switch
        {
            NavigationPageIndex.Shop => ReportEntranceClickModuleID.shop,
            NavigationPageIndex.GuardCard => ReportEntranceClickModuleID.Handbook,
            NavigationPageIndex.Wheel => ReportEntranceClickModuleID.NavigationWheelTab,
            NavigationPageIndex.Build => ReportEntranceClickModuleID.build,
            NavigationPageIndex.Union => ReportEntranceClickModuleID.union,
            _ => default,
        };
        ActivityDataFactory.ReportEntranceClick(ActivityPosition.Custom, entrance);
    }

    protected override void Awake()
    {
        AddButton(_buttonNormalPrefab, GuideTargetID.None);
        AddButton(_buttonGuardCardPrefab, GuideTargetID.MainGuardCardBtn);
        AddButton(_buttonWheelPrefab, GuideTargetID.NaviWheel);
        AddButton(_buttonBuildPrefab, GuideTargetID.NaviBuild);
        AddButton(_buttonNormalPrefab, GuideTargetID.UnionButton);
    }

    private void AddButton(Template template, GuideTargetID target)
    {
        int index = _buttons.Count;
        var button = template.Instantiate(Node).Require<NavigationButtonBase>();
        button.Node.Name = $"Nav{(NavigationPageIndex)index}";
        _buttons.Add(button);
        if (target != GuideTargetID.None) GuideMgr.Instance.SetTarget(target, button.Node, GuideTargetType.UI);
        button.Initialize(_iconArr[index], index, hideCutLine: index == (int)NavigationPageIndex.Union, SelectCallback);
    }

    private void SelectCallback(int selectIndex)
    {
        if (selectIndex != _selectedIndex) Report(selectIndex);
        SelectedIndex = selectIndex;
    }
}
