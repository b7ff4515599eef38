using System.Globalization;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.Content;

/// <summary>
/// Makes the messenger's table from the switches and the texts: a row for each language and each type, and for each island and skin.
/// A share without its row would fail, so nobody keeps them by hand.
/// </summary>
internal static class ShareMessages
{
    private const int QuietRow = 1;

    public static void Add(ContentBuild build, TableSet tables)
    {
        if (tables.Published.Values.OfType<ShareSwitchConfigAry>().FirstOrDefault() is not { } switches) return;
        var messages = new ShareToMessageConfigAry();
        ILookup<string, (string Ending, string Name)> pages = PagesOf(tables);
        foreach (GameLanguage language in GameLanguage.All)
        {
            string Text(string key) => build.Texts.TextOf(language, key);

            void AddRow(ShareSwitchConfig type, string subType, string title, string text) => messages.Ary.Add(new ShareToMessageConfig
            {
                Language = language.Name, Type = $"{type.MainType}", SubType = subType, MainTitle = title, SubTitle = text,
            });

            foreach (ShareSwitchConfig type in switches.Ary)
            {
                string stem = build.Texts.Has($"ShareMessage.{type.Type}.title") ? $"ShareMessage.{type.Type}" : "ShareMessage";
                if (type.MainType == QuietRow)
                    AddRow(type, type.Type, Text($"FB.quiet.{type.Type}.tittle0"), Text($"FB.quiet.{type.Type}.desc0"));
                else AddRow(type, type.Type, Text($"{stem}.title"), Text($"{stem}.text"));
                foreach ((string ending, string name) in pages[type.Type])
                    AddRow(type, type.Type + ending, string.Format(CultureInfo.InvariantCulture, Text($"{stem}.named"), Text(name)),
                        Text($"{stem}.text"));
            }
        }

        tables.Published["ShareToMessage"] = messages;
    }

    /// <summary>The islands and skins with a page of their own, by the share's type: what the link adds to it, and the name's text key.</summary>
    private static ILookup<string, (string Ending, string Name)> PagesOf(TableSet tables)
    {
        IEnumerable<T> All<T>() => tables.Published.Values.OfType<T>();

        return All<PlanetConfigAry>().SelectMany(table => table.Ary)
            .Select(island => (Type: "FindIsland", Ending: $"{island.PlanetId}", Name: $"IslandConf.IslandName.{island.PlanetId}"))
            .Concat(All<SkinManageConfigAry>().SelectMany(table => table.Ary)
                .Select(skin => (Type: "GainSkin", Ending: $"{skin.Type}{skin.Id}", Name: $"SkinSystem.SkinName.{skin.Type}{skin.Id}")))
            .ToLookup(page => page.Type, page => (page.Ending, page.Name));
    }
}
