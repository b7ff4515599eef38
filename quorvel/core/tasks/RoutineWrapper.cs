using System.Collections;
using System.Reflection;

namespace Quorvel;

/// <summary>Steps an awaited routine and those that it yields, so that their errors go to the awaiter and not to the host's log.</summary>
internal sealed class RoutineWrapper<T>(IEnumerator routine, SimpleRoutineAwaiter<T> awaiter)
{
    private readonly Stack<IEnumerator> _processStack = new([routine]);
    private object? _current;

    public IEnumerator Run()
    {
        while (Advance()) yield return _current as FrameWait;
    }

    /// <summary>Goes on to the next wait; false when the awaiter has been completed instead.</summary>
    private bool Advance()
    {
        try
        {
            while (_processStack.TryPeek(out IEnumerator? top))
            {
                if (!top.MoveNext())
                {
                    _processStack.Pop();
                    continue;
                }

                _current = top.Current;
                if (_current is not IEnumerator inner) return true;
                _processStack.Push(inner);
            }
        }
        catch (Exception error)
        {
            awaiter.Complete(default, WithTrace(error));
            return false;
        }

        awaiter.Complete(_current is T result ? result : default, null);
        return false;
    }

    /// <summary>Names the owners of the routines under way, outermost first, as far as they keep one in a field "$this".</summary>
    private Exception WithTrace(Exception error)
    {
        const BindingFlags anyField = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        List<Type> owners = [];
        foreach (IEnumerator steps in _processStack.Reverse())
        {
            Type? owner = steps.GetType().GetField("$this", anyField)?.GetValue(steps)?.GetType();
            if (owner is not null && owner != owners.LastOrDefault()) owners.Add(owner);
        }

        string trace = string.Join(" -> ", owners.Select(owner => owner.FullName));
        return trace == "" ? error : new Exception($"In the routines of {trace}\n", error);
    }
}
