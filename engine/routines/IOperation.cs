namespace Tidewarden.Engine;

/// <summary>Something that a routine can yield to wait for. It is asked once at once, then once a frame.</summary>
public interface IOperation
{
    bool IsDone { get; }
}
