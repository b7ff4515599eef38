using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The pages of the main screen, and its music.</summary>
public static class NavigationSteps
{
    [Step("expect-page", "the main screen rests on this page: Shop, GuardCard, Wheel, Build or Union")]
    public static PlaySession ExpectPage(this PlaySession play, string name) => play.Until(
        () => NavigationMgr.Instance.CurrentPageIndex == (int)Enum.Parse<NavigationPageIndex>(name) && !UINavigationPage.IsMoving,
        () => $"the page is {(NavigationPageIndex)NavigationMgr.Instance.CurrentPageIndex}");

    [Step("expect-music", "this track is the only music that plays")]
    public static PlaySession ExpectMusic(this PlaySession play, string name)
    {
        static string[] Playing() => [.. World.ActiveNodes().SelectMany(node => node.Components.OfType<AudioSource>())
            .Where(source => source is { IsPlaying: true, Loop: true, Volume: > 0 }).Select(source => Path.GetFileName(source.Clip!.Name))];
        return play.Until(() => Playing() is [var only] && only.StartsWith(name, StringComparison.Ordinal), () => $"playing: {string.Join(", ", Playing())}");
    }
}
