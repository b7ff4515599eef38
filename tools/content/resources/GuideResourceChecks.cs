using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Tidewarden.Content;

/// <summary>The game reads a guide's rows without a word, whatever is wrong with them. So they are checked here.</summary>
internal sealed class GuideResourceChecks(ContentBuild build, IReadOnlyDictionary<string, List<ResourceRow>> resources, Assembly? client)
{
    private const string Dialogs = "GuideConfig/dialogConfig", Targets = "GuideConfig/targetConfig", Steps = "GuideConfig/guideConfig";

    private static readonly string[] TextKeys = ["content", "desc", "roleAnimation", "audioName", "targetwin", "winName"];
    private static readonly string[] FractionKeys =
        ["display", "scaleX", "scaleY", "offsetX", "offsetY", "startAnchorPosX", "startAnchorPosY", "endAnchorPosX", "endAnchorPosY"];

    public void Run()
    {
        HashSet<int> dialogs = Check(Dialogs, "dialog", "id", "content desc type display roleAnimation audioName role audioDelayPlayTime", row =>
        {
            if (!build.Texts.Has(TextOf(row, "content")))
                throw row.Error($"\"{TextOf(row, "content")}\" is no key of the English texts");
            CheckName(row, "role", "DialogRoleState");
            CheckName(row, "type", "GuideID");
            CheckVoice(row);
        });
        HashSet<int> targets = Check(Targets, "target", "targetid", "scaleX scaleY offsetX offsetY desc maskImageType targetwin iswin", row =>
        {
            CheckName(row, "targetid", "GuideTargetID");
            if (NumberOf(row, "scaleX") <= 0 || NumberOf(row, "scaleY") <= 0)
                throw row.Error("without scaleX and scaleY its hole has no size");
        });
        Check(Steps, "_d", "id", "type properType uiType winName targetId maskTargetId cameraStatus dialogId isMask audioName isLeft desc " +
            "startAnchorPosX startAnchorPosY endAnchorPosX endAnchorPosY", row =>
        {
            CheckName(row, "type", "GuideID");
            CheckVoice(row);
            foreach ((string key, HashSet<int> ids) in new[] { ("dialogId", dialogs), ("targetId", targets), ("maskTargetId", targets) })
            {
                double id = NumberOf(row, key);
                if (id != 0 && !ids.Contains((int)id)) throw row.Error($"{key}: there is no row {id}");
            }
        });

        if (resources.GetValueOrDefault(Targets) is not [var first, ..] || EnumOf("GuideTargetID") is not { } all) return;
        foreach (object id in Enum.GetValues(all))
            if (id.ToString() is not ("None" or "MAX") && !targets.Contains((int)id))
                build.Report(first.Error($"the target {id} has no row"));
    }

    private static string TextOf(ResourceRow row, string key) => (string?)row.Values[key] ?? "";

    private static double NumberOf(ResourceRow row, string key) => (double?)row.Values[key] ?? 0;

    private static void CheckKind(ResourceRow row, string key, JsonNode? value)
    {
        (bool fits, string kind) = TextKeys.Contains(key) ? (value?.GetValueKind() == JsonValueKind.String, "a text")
            : FractionKeys.Contains(key) ? (value?.GetValueKind() == JsonValueKind.Number, "a number")
            : (value is JsonValue whole && whole.TryGetValue(out int _), "a whole number");
        if (!fits) throw row.Error($"{key} must be {kind}");
    }

    /// <summary>Returns the ids of the rows.</summary>
    private HashSet<int> Check(string resource, string list, string idKey, string otherKeys, Action<ResourceRow> check)
    {
        var seen = new Dictionary<int, ResourceRow>();
        foreach (ResourceRow row in resources.GetValueOrDefault(resource) ?? [])
            build.Try(() =>
            {
                if (row.List != list) throw row.Error($"the rows of this file stand under \"{list}\"");
                foreach ((string key, JsonNode? value) in row.Values)
                {
                    if (key != idKey && !otherKeys.Split(' ').Contains(key))
                        throw row.Error($"a row has no \"{key}\"");
                    CheckKind(row, key, value);
                }

                int id = (int)NumberOf(row, idKey);
                if (id <= 0) throw row.Error($"{idKey} must be 1 or more");
                if (!seen.TryAdd(id, row))
                    throw row.Error($"{idKey} {id} stands at {seen[id].Source.Path}({seen[id].Line}) already");
                check(row);
            });
        return [.. seen.Keys];
    }

    private void CheckName(ResourceRow row, string key, string enumName)
    {
        int value = (int)NumberOf(row, key);
        if (EnumOf(enumName) is { } names && !Enum.IsDefined(names, value))
            throw row.Error($"{key}: {value} is no {enumName}");
    }

    private void CheckVoice(ResourceRow row)
    {
        string name = TextOf(row, "audioName");
        string clip = "/" + (name.Contains(".mp3", StringComparison.Ordinal) ? name : name + ".mp3");
        if (name != "" && !build.Assets.Any(asset => asset.Name.EndsWith(clip, StringComparison.Ordinal)))
            throw row.Error($"there is no sound \"{name}\"");
    }

    private Type? EnumOf(string name) => client?.GetType($"{client.GetName().Name}.{name}");
}
