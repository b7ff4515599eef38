namespace Tidewarden.Client;

/// <summary>The icon and name of a complete group, above its prize.</summary>
public sealed class GuardCardCompleteTips : Component
{
    [Bound] private UICdnImage _icon = null!;
    [Bound] private Text _nameText = null!;

    public void SetContent(GuardCardGroupData group)
    {
        GuardCardMgr.Instance.SetGroupIcon(_icon, group);
        _nameText.Value = group.Name;
    }
}
