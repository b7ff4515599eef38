namespace Tidewarden.Server;

/// <summary>
/// Makes a method of a <see cref="Feature"/> a control command. A <see cref="Player"/> parameter is the player whom the line is
/// about; the others (numbers, texts, a TimeSpan such as 90s, 20m, 3h or 2d) are filled from its words, and a last text takes all the
/// rest. What the method returns is the answer.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class CommandAttribute(string name, string help) : Attribute
{
    public string Name => name;
    public string Help => help;
}
