namespace Tidewarden.Engine;

public readonly record struct SourcePlace(string File, int Line)
{
    public override string ToString() => $"{File}({Line})";
}

/// <summary>A fault in a template, clip, animator, skeleton or sheet of text styles, with the place at which it is written.</summary>
public sealed class SourceException(SourcePlace place, string reason) : Exception($"{place}: {reason}")
{
    public SourcePlace Place => place;

    public string Reason => reason;
}
