namespace Tidewarden.Client;

/// <summary>The tick of one row: the image on its node. The row's button calls <see cref="ChangeSelect"/>.</summary>
public sealed class SelectAllSubToggle : Component
{
    private SelectAllMainToggle? _mainToggle;
    private int _index = -1;

    public bool IsSelect
    {
        get;
        set => Node.Require<Image>().Enabled = field = value;
    }

    /// <summary>To be called whenever the row is filled.</summary>
    public void Init(int index, SelectAllMainToggle mainToggle)
    {
        _index = index;
        _mainToggle = mainToggle;
        mainToggle.SetSelectAllChangeCallback(index, OnSelectAllChange);
        IsSelect = mainToggle.IsSelect(index);
    }

    public void ChangeSelect()
    {
        IsSelect = !IsSelect;
        _mainToggle?.OnSubToggleChange(_index);
    }

    protected override void OnEnable()
    {
        if (_mainToggle is not null) IsSelect = _mainToggle.IsSelect(_index);
    }

    // The row may show another index by now, or be gone.
    private void OnSelectAllChange(int index, bool isSelect)
    {
        if (index == _index && !IsDestroyed) IsSelect = isSelect;
    }
}
