namespace Tidewarden.Play;

/// <summary>
/// Makes a static method a step of scenario files. It takes the <see cref="PlaySession"/>, then the line's words as strings, numbers,
/// flags or enum values; a last string named "rest" takes the rest of the line as it stands.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class StepAttribute(string name, string help) : Attribute
{
    public string Name => name;

    public string Help => help;
}
