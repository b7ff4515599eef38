using System.Xml;
using System.Xml.Linq;

namespace Tidewarden.Client;

internal interface II18NResConfTableParser
{
    I18NResConfTable? Parse(byte[] bytes);
}

internal static class I18NResConfTableParserFactory
{
    public static II18NResConfTableParser? Create(string type) => type switch
    {
        I18NConstDefine.I18NConfParserType_Json => new I18NResConfTableParser_JSON(),
        I18NConstDefine.I18NConfParserType_Xml => new I18NResConfTableParser_XML(),
        _ => null,
    };
}

/// <summary>An array with one object an entry.</summary>
internal sealed class I18NResConfTableParser_JSON : II18NResConfTableParser
{
    public I18NResConfTable? Parse(byte[] bytes)
    {
        string text = PublishedFile.TextOf(bytes);
        if (JsonUtils.ParseJson(text) is not JsonArray entries)
        {
            Debug.LogError("[I18NResConfTableParser_JSON] parse error, json:" + text);
            return null;
        }

        var table = new I18NResConfTable();
        foreach (JsonNode? entry in entries)
        {
            var conf = new I18NResConf();
            foreach ((string key, _) in entry as JsonObject ?? []) conf.Set(key, entry.GetString(key));
            table.AddConfItem(conf);
        }
        return table;
    }
}

/// <summary>A document with one child element an entry.</summary>
internal sealed class I18NResConfTableParser_XML : II18NResConfTableParser
{
    public I18NResConfTable? Parse(byte[] bytes)
    {
        string text = PublishedFile.TextOf(bytes);
        if (RootOf(text) is not { } root)
        {
            Debug.LogError("[I18NResConfTableParser_XML] parse res conf error. xml:" + text);
            return null;
        }

        var table = new I18NResConfTable();
        foreach (XElement entry in root.Elements())
        {
            var conf = new I18NResConf();
            foreach (XAttribute attribute in entry.Attributes()) conf.Set(attribute.Name.LocalName, attribute.Value);
            table.AddConfItem(conf);
        }
        return table;
    }

    /// <summary>Null for a text that is not well formed, and for one with a DTD, whose entities could name files or swell without end.</summary>
    private static XElement? RootOf(string text)
    {
        try
        {
            using var reader = XmlReader.Create(new StringReader(text), new XmlReaderSettings { DtdProcessing = DtdProcessing.Prohibit });
            return XDocument.Load(reader).Root;
        }
        catch (XmlException)
        {
            return null;
        }
    }
}
