namespace Tidewarden.Client;

/// <summary>The root of one page of the chart.</summary>
public sealed class UIMapAerialViewThemeRes : Component
{
    private const float DisperseSeconds = 2.4f, DisperseDistance = 320;

    /// <summary>Their children are the slots.</summary>
    [Bound] private Node _waveContainer = null!, _shipArrContainer = null!, _dolphnArrContainer = null!;

    [Bound] public Node? Islands { get; set; }

    /// <summary>The clouds that drift.</summary>
    [Bound] public Node? Cloud { get; set; }

    /// <summary>The clouds that lie on a page until the player reaches it.</summary>
    [Bound] public Node? CloudDisperseRoot { get; set; }

    [Bound] public Node PathNode { get; private set; } = null!;

    /// <summary>A routine: fills the slots one by one, so that their bodies do not move in step. It ends at a slot that is taken.</summary>
    public static IEnumerator AddDynamicBody(Template template, Node container)
    {
        foreach (Node slot in container.Children.TakeWhile(static slot => slot.Children.Count == 0))
        {
            template.Instantiate(slot);
            yield return Wait.Seconds(Chance.Show.Range(8, 10) / 10f);
        }
    }

    public void Initialize(int themeId)
    {
        Islands?.Name = $"IslandGroup#{themeId}";
        Cloud?.Name = $"DynamicCloud#{themeId}";
    }

    public void InitView(Template wave, Template ship, Template dolphin)
    {
        Run(AddDynamicBody(wave, _waveContainer));
        Run(AddDynamicBody(ship, _shipArrContainer));
        Run(AddDynamicBody(dolphin, _dolphnArrContainer));
    }

    public void DisperseClouds()
    {
        if (CloudDisperseRoot is not { Active: true } bank) return;
        foreach (Node cloud in bank.Children)
            cloud.MoveLocalBy(Vector3.UnitX * MathF.CopySign(DisperseDistance, cloud.LocalPosition.X), DisperseSeconds).Eased(Ease.InQuad);
        bank.GetOrAdd<CanvasGroup>().FadeTo(0, DisperseSeconds).Eased(Ease.InQuad);
    }
}
