namespace Tidewarden.Client;

/// <summary>The island tool's panel: any island, with each building at any level and in any state.</summary>
public sealed class UIIslandOprPanel : Component
{
    [Bound] private InputField _inputIslandId = null!;
    [Bound] private Button _buttonPerformChange = null!;
    [Bound] private Node _objBuildingItemTemplate = null!;
    [Bound] private Button _buttonClose = null!;
    [Bound] private Button _buttonApply = null!;
    [Bound] private Button _buttonCheck = null!;
    [Bound] private Button _analyzeButton = null!;
    [Bound] private Text _findings = null!;
    [Bound] private IslandOprToolIslandLoader _islandOprToolIslandLoader = null!;

    private readonly List<UIIslandOprPanelBuildingItem> _buildingItemList = [];

    /// <summary>0 when the field holds no number.</summary>
    public int IslandId => StringUtils.NumberOrZero(_inputIslandId.Value);

    public void OnButtonPerformChange()
    {
        _findings.Value = "";
        _islandOprToolIslandLoader.Load(
            IslandId, _buildingItemList.ConvertAll(row => row.CurrentLevel), _buildingItemList.ConvertAll(row => row.Status));
    }

    public void OnButtoApplyClick() => OnButtonPerformChange();

    public void OnButtoCloseClick() => Close();

    public void Close() => SetTogglePanelShowState(false);

    public void SetTogglePanelShowState(bool show) => Node.SetActive(show);

    public void TogglePanelShowState() => SetTogglePanelShowState(!Node.Active);

    public void OnButtoCheckClick() => CheckIslandConfigIntegrity();

    /// <summary>Says what the archive of the shown island lacks.</summary>
    public void CheckIslandConfigIntegrity()
    {
        Run(IslandOprToolIslandLoader.WithIsland(_islandOprToolIslandLoader.IslandId, island =>
        {
            List<string> gaps = [.. IslandOprToolIslandLoader.Gaps(island)];
            _findings.Value = gaps.Count > 0 ? $"{gaps.Count} missing, first {gaps[0]}" : "Nothing is missing";
        }));
    }

    public void OnClickAnalyzeButton()
    {
        Mesh[] meshes = [.. _islandOprToolIslandLoader.Meshes];
        _findings.Value = $"{meshes.Length} meshes, {meshes.Sum(mesh => mesh.Indices.Length / 3)} triangles";
    }

    protected override void Awake()
    {
        _buttonPerformChange.Clicked += OnButtonPerformChange;
        _inputIslandId.Submitted += _ => OnButtonPerformChange();
        _buttonClose.Clicked += OnButtoCloseClick;
        _buttonApply.Clicked += OnButtoApplyClick;
        _buttonCheck.Clicked += OnButtoCheckClick;
        _analyzeButton.Clicked += OnClickAnalyzeButton;

        _objBuildingItemTemplate.SetActive(false);
        for (int index = 1; index <= Island.BuildingCount; index++)
        {
            var row = _objBuildingItemTemplate.Copy(_objBuildingItemTemplate.Parent).Require<UIIslandOprPanelBuildingItem>();
            row.Node.SetActive(true);
            row.OnPerformChangeButtonClick += OnButtonPerformChange;
            _buildingItemList.Add(row);
            row.Init(index);
        }

        OnButtonPerformChange();
    }
}
