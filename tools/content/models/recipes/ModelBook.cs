using System.Text;

namespace Tidewarden.Content;

/// <summary>All recipes of <c>content/models/</c>: what their unindented lines define, by verb and name.</summary>
internal sealed class ModelBook
{
    private static readonly string[] Verbs = ["part", "building", "theme", "layout", "island", "mesh", "picture", "icon", "figure"];

    private readonly Dictionary<(string Verb, string Name), ModelLine> _entries = [];
    private readonly List<ModelLine> _palette = [];

    public ModelBook(IEnumerable<ModelLine> lines)
    {
        foreach (ModelLine line in lines)
        {
            if (line.Verb == "let") _palette.Add(line);
            else if (!Verbs.Contains(line.Verb)) throw line.Error($"'{line.Verb}' cannot stand at the margin");
            else if (!_entries.TryAdd((line.Verb, line.Word(0)), line))
                throw line.Error($"{line.Verb} '{line.Word(0)}' exists already");
        }

        foreach (ModelLine line in _entries.Values.Where(entry => entry.Verb != "layout").SelectMany(entry => entry.Branch().Skip(1)))
            Modeller.Check(line, this);
    }

    public IEnumerable<ModelLine> All(string verb) => _entries.Values.Where(line => line.Verb == verb);

    public ModelLine Find(string verb, string name, ModelLine askedBy) =>
        _entries.GetValueOrDefault((verb, name)) ?? throw askedBy.Error($"there is no {verb} '{name}'");

    /// <summary>The colours of a theme: its own, and for the rest the common ones, which may be worked out from its own.</summary>
    public Variables Palette(ModelLine? theme)
    {
        var variables = new Variables();
        foreach (ModelLine line in theme?.Children ?? []) line.Assign(variables);
        foreach (ModelLine line in _palette)
        {
            foreach (string name in line.Named.Keys)
                if (!variables.Has(name)) variables[name] = line.Value(name, variables)!.Value;
        }

        return variables;
    }

    /// <summary>The text of the entries and of all that they use: it changes when what is made from them may.</summary>
    public string Fingerprint(params IEnumerable<ModelLine> entries)
    {
        var text = new StringBuilder();
        var parts = new HashSet<ModelLine>();
        foreach (ModelLine entry in _palette.Concat(entries)) Append(entry);
        return text.ToString();

        void Append(ModelLine line)
        {
            text.Append(line.Text).Append('{');
            line.Children.ForEach(Append);
            text.Append('}');
            if (_entries.TryGetValue(("part", line.Verb), out ModelLine? part) && parts.Add(part)) Append(part);
        }
    }
}
