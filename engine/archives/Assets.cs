using System.Collections.Concurrent;
using System.Reflection;
using System.Text;

namespace Tidewarden.Engine;

/// <summary>Marks a class as a kind of asset. It must have <c>public static T Read(AssetFile file)</c>.</summary>
/// <param name="endings">Of the files that hold such assets, with the point.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class AssetAttribute(params string[] endings) : Attribute
{
    public IReadOnlyList<string> Endings => endings;
}

/// <summary>The file of one asset, and where to look for the assets that it names.</summary>
/// <param name="Content">An asset that needs its bytes again later keeps this instead of them.</param>
public readonly record struct AssetFile(string Name, FileBytes Content, IAssetSource Source)
{
    public AssetFile(string name, byte[] bytes, IAssetSource source) : this(name, new FileBytes(bytes), source) { }

    public byte[] Bytes => Content.Read();

    public string Text => Encoding.UTF8.GetString(Bytes);
}

/// <summary>An asset that another one names.</summary>
public readonly record struct AssetReference(Type Kind, string Name, SourcePlace Place);

/// <summary>An asset whose first use would be slow unless something is done ahead of it.</summary>
public interface IPreparable
{
    /// <summary>
    /// Does what makes the first use fast, or has it done; false while that is under way. Any thread may call it, and again. On a stepped
    /// clock nothing is ever under way: the first use waits for it.
    /// </summary>
    bool Prepare();
}

public interface IAssetSource
{
    /// <summary>Null when there is no asset of that kind and name.</summary>
    object? Find(Type kind, string name);
}

public static class AssetKinds
{
    private static readonly Lazy<Dictionary<string, Type>> ByEnding = new(() => TypeScan.Marked<AssetAttribute>()
        .SelectMany(kind => kind.Mark.Endings.Select(ending => KeyValuePair.Create(ending, kind.Type)))
        .ToDictionary(StringComparer.OrdinalIgnoreCase));

    private static readonly ConcurrentDictionary<Type, Func<AssetFile, object>> Readers = [];

    public static T? Find<T>(this IAssetSource source, string name) where T : class => source.Find(typeof(T), name) as T;

    public static bool IsKind(Type type) => type.IsDefined(typeof(AssetAttribute), inherit: false);

    public static IReadOnlyList<string> EndingsOf(Type kind) => kind.GetCustomAttribute<AssetAttribute>()?.Endings ?? [];

    public static Type? OfEnding(string ending) => ByEnding.Value.GetValueOrDefault(ending);

    /// <summary>Throws what the kind's own reader throws.</summary>
    public static object Read(Type kind, AssetFile file) =>
        Readers.GetOrAdd(kind, static kind => kind.GetMethod("Read", [typeof(AssetFile)])!.CreateDelegate<Func<AssetFile, object>>())(file);
}
