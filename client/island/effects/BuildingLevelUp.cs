namespace Tidewarden.Client;

/// <summary>The builder in the dust of a growing building, who works at two of three places.</summary>
public sealed class BuildingLevelUp : Component
{
    private const float SecondsAtAPlace = 0.9773333f;

    [Bound] private Node role = null!;
    [Bound] private Node[] roles = [];

    protected override void OnEnable() => Run(Work(skipped: Chance.Show.Range(0, roles.Length)));

    private IEnumerator Work(int skipped)
    {
        foreach (Node place in roles.Where((_, index) => index != skipped))
        {
            role.LocalPosition = place.LocalPosition;
            role.LocalRotation = place.LocalRotation;
            role.LocalScale = place.LocalScale;
            role.SetActive(true);
            yield return Wait.Seconds(SecondsAtAPlace);
            role.SetActive(false);
            yield return null;
        }
    }
}
