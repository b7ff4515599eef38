namespace Tidewarden.Engine;

internal enum ParameterKind
{
    Trigger,
    Bool,
    Int,
}

internal sealed record AnimatorParameter(string Name, ParameterKind Kind, int Start);

/// <summary>Holds while a parameter lies in a range, or outside it. Triggers and bools are 0 or 1.</summary>
internal readonly record struct AnimatorCondition(int Parameter, int Least, int Most, bool Inside = true)
{
    public bool Holds(int[] values) => (values[Parameter] >= Least && values[Parameter] <= Most) == Inside;
}

/// <param name="From">A state's index, or <see cref="Any"/>.</param>
/// <param name="AtEnd">Waits for the end of the clip or of its round.</param>
internal sealed record AnimatorTransition(int From, int To, bool AtEnd, float Blend, AnimatorCondition[] Conditions)
{
    public const int Any = -1;
}
