using System.Globalization;
using pb;

namespace Tidewarden.Content;

/// <summary>
/// Makes the messenger's table from the switches and the texts: a row for each language and each type, and for each island.
/// A share without its row would fail, so nobody keeps them by hand.
/// </summary>
internal static class ShareMessages
{
    private const string IslandType = "FindIsland";
    private const int QuietRow = 1;

    public static void Add(ContentBuild build, TableSet tables)
    {
        if (tables.Published.Values.OfType<ShareSwitchConfigAry>().FirstOrDefault() is not { } switches) return;
        var messages = new ShareToMessageConfigAry();
        foreach (Language language in Language.All)
        {
            string Text(string key) => build.Texts.TextOf(language, key);

            void AddRow(ShareSwitchConfig type, string subType, string title, string text) => messages.Ary.Add(new ShareToMessageConfig
            {
                Language = language.Name, Type = $"{type.MainType}", SubType = subType, MainTitle = title, SubTitle = text,
            });

            foreach (ShareSwitchConfig type in switches.Ary)
            {
                string stem = build.Texts.Has($"ShareMessage.{type.Type}.title") ? $"ShareMessage.{type.Type}" : "ShareMessage";
                if (type.MainType == QuietRow) AddRow(type, type.Type, Text($"FB.quiet.{type.Type}.tittle0"), Text($"FB.quiet.{type.Type}.desc0"));
                else AddRow(type, type.Type, Text($"{stem}.title"), Text($"{stem}.text"));
                if (type.Type != IslandType) continue;

                foreach (PlanetConfig island in tables.Published.Values.OfType<PlanetConfigAry>().SelectMany(table => table.Ary))
                {
                    string name = Text($"IslandConf.IslandName.{island.PlanetId}");
                    AddRow(type, $"{IslandType}{island.PlanetId}", string.Format(CultureInfo.InvariantCulture, Text($"{stem}.named"), name), Text($"{stem}.text"));
                }
            }
        }

        tables.Published["ShareToMessage"] = messages;
    }
}
