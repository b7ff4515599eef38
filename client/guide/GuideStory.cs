namespace Tidewarden.Client;

/// <summary>The figures say a few things, and that is all.</summary>
[Guide(GuideID.Story)]
public sealed class GuideStory(object? dialogIds) : ForceGuideBase(GuideID.Story)
{
    private readonly int[] _listDialog = dialogIds is IEnumerable<int> ids ? [.. ids] : [];

    // What they talk about stays in the light.
    protected override IEnumerator MainGuide() => UIGuide.Subject.IsEmpty ? ShowDialogListOnMask(_listDialog) : ShowDialogList(_listDialog);
}
