namespace Tidewarden.Client;

/// <summary>A row of tabs of which one, or at first none, is selected.</summary>
public sealed class TabGroup : Component
{
    /// <summary>Its children that are tabs, unless named.</summary>
    [Bound] private TabButton?[]? _buttons;

    /// <summary>Not called when the selected tab is selected again.</summary>
    public Action<int>? onChanged { get; set; }

    public IReadOnlyList<TabButton?> Buttons => _buttons ??= [.. Node.Children.Select(child => child.Get<TabButton>()).OfType<TabButton>()];

    public int ButtonCount => Buttons.Count;

    public LinearLayout? Group => field ??= Node.Get<LinearLayout>();

    /// <summary>An index without a tab selects none, which is -1.</summary>
    public int SelectedIndex
    {
        get;
        set
        {
            if (value < 0 || value >= ButtonCount) value = -1;
            if (value == field) return;
            field = value;
            for (int i = 0; i < ButtonCount; i++) Buttons[i]?.ShowSelected(i == value);
            onChanged?.Invoke(value);
        }
    } = -1;

    protected override void Awake()
    {
        for (int i = 0; i < ButtonCount; i++) Buttons[i]?.Initialize(this, i);
    }
}
