using System.Text.Json.Nodes;
using Google.Protobuf;

namespace Tidewarden.Content;

/// <summary>Publishes the tables, the version record that names them, and last of all the index that names the record.</summary>
internal static class Records
{
    public static void Publish(Output output, TableSet tables, pb.I18NVersionLocalConfig languages)
    {
        var record = new JsonObject();
        foreach ((string key, IMessage table) in tables.Published) Add(key, table);
        Add("I18NVersionLocal", new pb.I18NVersionLocalConfigAry { Ary = { languages } });
        foreach ((string name, JsonArray rows) in tables.ForServer)
            output.Write($"server/{name}.json", Blob.Of(rows.ToJsonString()));

        var index = new JsonObject
        {
            ["gaeBytes"] = output.Publish("config", "gaeBytes", ".json", Blob.Of(record.ToJsonString())),
            ["i18nVersionLocal"] = new JsonArray(JsonNode.Parse(JsonFormatter.Default.Format(languages))),
        };
        output.Write("host/index.json", Blob.Of(index.ToJsonString()));

        void Add(string key, IMessage table) => record[key + ".bytes"] = output.Publish("config", key, ".bytes", Blob.Of(table.ToByteArray()));
    }
}
