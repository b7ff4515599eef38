namespace Tidewarden.Client;

/// <summary>A tab of a <see cref="TabGroup"/>: a button while it is not selected, and a picture while it is.</summary>
public sealed class TabButton : Component
{
    [Bound] public Button button = null!;

    /// <summary>Its animator, if it has one, gets the trigger "OnSelected" at a click.</summary>
    [Bound] public Node selectedImage = null!;

    public TabGroup tabGroup { get; private set; } = null!;

    public int index { get; private set; }

    public void Initialize(TabGroup group, int tabIndex)
    {
        tabGroup = group;
        index = tabIndex;
        ShowSelected(group.SelectedIndex == tabIndex);
        button.Clicked -= OnClick;
        button.Clicked += OnClick;
    }

    internal void ShowSelected(bool selected)
    {
        button.Node.SetActive(!selected);
        selectedImage.SetActive(selected);
    }

    private void OnClick()
    {
        tabGroup.SelectedIndex = index;
        selectedImage.Get<Animator>()?.SetTrigger("OnSelected");
    }
}
