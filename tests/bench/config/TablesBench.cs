using System.Diagnostics;
using System.Text.Json.Nodes;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Tidewarden.Client;
using Tidewarden.Wire;

namespace Tidewarden.Bench;

/// <summary>What a text costs to look up, and how long all kinds of table take to load, at the frames' real pace.</summary>
internal static class TablesBench
{
    private const int RowsOfMadeUpTables = 200;

    public static void Run()
    {
        Console.WriteLine("wanted: texts without allocation, 61 tables from disk in under 300 ms");
        DirectoryInfo folder = Directory.CreateTempSubdirectory("tidewarden-bench-");
        Start(folder);
        PacedFrames.Play(LocalContent.Load(), World.Step);
        MeasureTexts();

        string record = PublishEveryTable(folder.CreateSubdirectory("config").FullName, out int count);
        foreach (string round in (string[])["fetched", "from disk"])
        {
            Start(folder);
            Global.ConfigCdnUrl = $"file://{folder.FullName}/";
            long began = Stopwatch.GetTimestamp();
            List<double> frames = PacedFrames.Play(LoadTables(record), World.Step);
            Console.WriteLine($"{count} tables of {RowsOfMadeUpTables} rows, {round}: {Stopwatch.GetElapsedTime(began).TotalMilliseconds:F0} ms "
                + $"in {frames.Count} frames, the longest {frames.Max():F1} ms");
        }
        World.Reset();
        folder.Delete(recursive: true);
    }

    private static void Start(DirectoryInfo folder)
    {
        World.Reset();
        DataFolder.Use(Path.Combine(folder.FullName, "data"));
        Client.Debug.enabled = false;
        GC.Collect(); // a start has no garbage of an earlier one
        World.Step();
    }

    private static void MeasureTexts()
    {
        const int rounds = 1000;
        string[] keys = [.. LanguageController.s_languageDict.Keys];
        foreach (string key in keys) Language.GetText(key);
        long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        for (int round = 0; round < rounds; round++)
            foreach (string key in keys) Language.GetText(key);
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        double each = Stopwatch.GetElapsedTime(start).TotalNanoseconds / rounds / keys.Length;
        Console.WriteLine($"{keys.Length} texts, {rounds} times each: {each:F0} ns a look-up, {bytes} bytes in all");
    }

    private static IEnumerator LoadTables(string record)
    {
        ConfigCenterMgr tables = new Node("Tables").Add<ConfigCenterMgr>();
        tables.dynamicPreLoadConfigSet.AddRange(ConfigKeys.s_keyTypeDict.Keys.Concat(ConfigKeys.s_groupKeyTypeDict.Keys));
        yield return tables.InitAndPreLoad(new JsonObject { [ConfigKeys.ConfigRecordJson] = record });
        if (!tables.IsPreLoadSuccess)
            throw new InvalidOperationException($"{tables.PreLoadFailConfigKey} did not load");
    }

    private static string PublishEveryTable(string folder, out int count)
    {
        var record = new JsonObject();
        foreach ((string key, Type type) in ConfigKeys.s_keyTypeDict.Concat(ConfigKeys.s_groupKeyTypeDict))
        {
            var table = (IMessage)Activator.CreateInstance(type)!;
            FieldDescriptor rows = table.Descriptor.FindFieldByNumber(1);
            IMessage row = rows.MessageType.Parser.ParseFrom([]);
            foreach (FieldDescriptor field in rows.MessageType.Fields.InFieldNumberOrder().Where(field => !field.IsRepeated))
            {
                object? value = field.FieldType switch
                {
                    FieldType.String => "some words", FieldType.Int32 => 500, FieldType.UInt32 => 500u, _ => null,
                };
                if (value is not null) field.Accessor.SetValue(row, value);
            }
            for (int i = 0; i < RowsOfMadeUpTables; i++) ((IList)rows.Accessor.GetValue(table)).Add(row);
            File.WriteAllBytes(Path.Combine(folder, key), table.ToByteArray());
            record[key] = key;
        }
        count = record.Count;
        File.WriteAllText(Path.Combine(folder, "record.json"), record.ToJsonString());
        return "record.json";
    }
}
