namespace Tidewarden.Play;

/// <summary>
/// Something that chance alone would seldom carry to its end, such as a trade or a withdrawal. A random game of an advanced player has a few
/// of them on its mind, and comes back to them again and again, whatever else goes on.
/// </summary>
/// <param name="Needs">Control commands before the sign-in.</param>
/// <param name="Steps">
/// From the wheel on: paths of nodes to tap, and steps of a scenario. After a "?" what need not be there.
/// </param>
public sealed record Errand(string Name, string[] Needs, string[] Steps)
{
    /// <summary>A step that leads back to the wheel from wherever the player is.</summary>
    public const string Home = "home";

    internal static bool IsPath(string step) => !step.Contains(' ') && (step.Contains('/') || char.IsUpper(step[0]));
}
