namespace Tidewarden.Client;

/// <summary>The figures say a few things, and that is all.</summary>
[Guide(GuideID.Story)]
public sealed class GuideStory(object? dialogIds) : ForceGuideBase(GuideID.Story)
{
    private readonly int[] _listDialog = dialogIds is IEnumerable<int> ids ? [.. ids] : [];

    protected override IEnumerator MainGuide() => ShowDialogListOnMask(_listDialog);
}
