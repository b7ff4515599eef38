using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One building's row in the island tool.</summary>
public sealed class UIIslandOprPanelBuildingItem : Component
{
    public const int TopLevel = 5;

    [Bound] private Text _textBuildingId = null!;
    [Bound] private InputField _textBuildingLevel = null!;

    /// <summary>Its toggles are named by the numbers of <see cref="IslandBuildingStatus"/>.</summary>
    [Bound] private ToggleGroup _toggleGroupState = null!;

    [Bound] private Button? _buttonPerformChange;
    [Bound] private Button _buttonPreLevel = null!;
    [Bound] private Button _buttonNextLevel = null!;

    public event Action? OnPerformChangeButtonClick;

    /// <summary>From 1.</summary>
    public int Index { get; set; }

    /// <summary>1 when the field holds no number.</summary>
    public int CurrentLevel
    {
        get => int.TryParse(_textBuildingLevel.Value, CultureInfo.InvariantCulture, out int level) ? level : 1;
        set => _textBuildingLevel.Value = $"{value}";
    }

    public IslandBuildingStatus Status =>
        _toggleGroupState.Chosen is { } chosen ? Enum.Parse<IslandBuildingStatus>(chosen.Node.Name) : IslandBuildingStatus.Undamage;

    public void Init(int index)
    {
        Index = index;
        Node.Name = _textBuildingId.Value = "Building" + index;
        _textBuildingLevel.Value = $"{CurrentLevel}";
    }

    public void OnButtonPerformChange() => OnPerformChangeButtonClick?.Invoke();

    public void OnButtonPreLevelClick()
    {
        if (CurrentLevel > 1) CurrentLevel--;
        OnButtonPerformChange();
    }

    public void OnButtonNextLevelChange()
    {
        if (CurrentLevel < TopLevel) CurrentLevel++;
        OnButtonPerformChange();
    }

    protected override void Awake()
    {
        _buttonPerformChange?.Clicked += OnButtonPerformChange;
        _buttonPreLevel.Clicked += OnButtonPreLevelClick;
        _buttonNextLevel.Clicked += OnButtonNextLevelChange;
        _textBuildingLevel.Submitted += _ => OnButtonPerformChange();
        _toggleGroupState.Changed += _ => OnButtonPerformChange();
    }
}
