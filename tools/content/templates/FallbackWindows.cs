using System.Collections;
using System.Reflection;

namespace Tidewarden.Content;

/// <summary>Gives every window that has no template a plain one, because a window that cannot open would hang whatever waits for it.</summary>
internal static class FallbackWindows
{
    private const string Part = "window/fallback";
    private const string PlainWindow = "UIWin";

    public static void Add(ContentBuild build, Assembly client)
    {
        HashSet<string> written = [.. build.Assets.Where(asset => asset.Ending == ".xml").Select(asset => asset.Name)];
        foreach ((string id, string path) in WindowTable(client).Where(window => written.Add(window.Path)))
        {
            string text = $"""<template kit="{Part}" id="{id}"><{ComponentOf(client, id)}/></template>""";
            build.Assets.Add(new Asset(path, ".xml", Blob.Of(text), ["kit/" + Part]) { Origin = $"content/kit/{Part}.xml" });
        }
    }

    private static IEnumerable<(string Id, string Path)> WindowTable(Assembly client)
    {
        const string Table = "WinPrefabPathDict";
        Type? config = Find(client, "WinConfig");
        if ((config?.GetField(Table)?.GetValue(null) ?? config?.GetProperty(Table)?.GetValue(null)) is not IDictionary table) return [];
        return table.Keys.Cast<object>().Select(id => (id.ToString()!, (string)table[id]!));
    }

    /// <summary>A class that needs nodes which the plain window lacks would fail as it wakes, so the plain class stands in for it.</summary>
    private static string ComponentOf(Assembly client, string id) =>
        Find(client, id) is { IsAbstract: false } own && own.IsAssignableTo(Find(client, PlainWindow))
        && !BoundMember.Of(own).Any(member => member.IsRequired) ? id : PlainWindow;

    private static Type? Find(Assembly client, string name) => client.GetType($"{client.GetName().Name}.{name}");
}
