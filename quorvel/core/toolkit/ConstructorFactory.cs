namespace Quorvel;

public interface IFactory<out T>
{
    T Create();
}

/// <summary>Calls the public constructor whose parameters have exactly the declared types of the arguments.</summary>
public sealed class ConstructorFactory<T>(Type? type) : IFactory<T?> where T : class
{
    private (Type Type, object? Value)[] _arguments = [];

    public ConstructorFactory() : this(typeof(T)) { }

    public ConstructorFactory<T> WithArgs<A>(A a) => With(Arg(a));

    public ConstructorFactory<T> WithArgs<A, B>(A a, B b) => With(Arg(a), Arg(b));

    public ConstructorFactory<T> WithArgs<A, B, C>(A a, B b, C c) => With(Arg(a), Arg(b), Arg(c));

    public ConstructorFactory<T> WithArgs<A, B, C, D>(A a, B b, C c, D d) => With(Arg(a), Arg(b), Arg(c), Arg(d));

    public ConstructorFactory<T> WithArgs<A, B, C, D, E>(A a, B b, C c, D d, E e) => With(Arg(a), Arg(b), Arg(c), Arg(d), Arg(e));

    public ConstructorFactory<T> WithArgs<A, B, C, D, E, F>(A a, B b, C c, D d, E e, F f) =>
        With(Arg(a), Arg(b), Arg(c), Arg(d), Arg(e), Arg(f));

    public ConstructorFactory<T> WithArgs<A, B, C, D, E, F, G>(A a, B b, C c, D d, E e, F f, G g) =>
        With(Arg(a), Arg(b), Arg(c), Arg(d), Arg(e), Arg(f), Arg(g));

    public ConstructorFactory<T> WithArgs<A, B, C, D, E, F, G, H>(A a, B b, C c, D d, E e, F f, G g, H h) =>
        With(Arg(a), Arg(b), Arg(c), Arg(d), Arg(e), Arg(f), Arg(g), Arg(h));

    /// <exception cref="MissingMethodException">There is no such constructor.</exception>
    public T? Create()
    {
        if (type is null) return null;
        IEnumerable<Type> types = _arguments.Select(argument => argument.Type);
        var constructor = Array.Find(type.GetConstructors(), made => made.GetParameters().Select(p => p.ParameterType).SequenceEqual(types))
            ?? throw new MissingMethodException($"{type.Name} has no public constructor ({string.Join(", ", types)}).");
        return (T)constructor.Invoke([.. _arguments.Select(argument => argument.Value)]);
    }

    private static (Type, object?) Arg<TArg>(TArg value) => (typeof(TArg), value);

    private ConstructorFactory<T> With(params (Type, object?)[] arguments)
    {
        _arguments = arguments;
        return this;
    }
}
