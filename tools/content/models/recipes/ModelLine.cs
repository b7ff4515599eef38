using System.Text.RegularExpressions;

namespace Tidewarden.Content;

/// <summary>A line of a recipe, <c>verb word word key=formula flag</c>, with the lines that are indented below it.</summary>
internal sealed class ModelLine
{
    private static readonly Regex NamedValue = new(@"^(\w+)=(?!=)(.*)$");
    private static readonly string[] Flags = ["mirrorX", "mirrorZ", "smooth", "open", "live", "whole", "inlaid", "shades"];
    private static readonly Formula Yes = _ => Vector3.One;

    private readonly Func<string, Exception> _error;
    private readonly Formula?[] _formulas;

    private ModelLine(string text, Func<string, Exception> error)
    {
        _error = error;
        Text = text;
        string[] tokens = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        Verb = tokens[0];
        foreach (string token in tokens.Skip(1))
        {
            if (Flags.Contains(token) && Verb != "look") Named[token] = Yes;
            else if (NamedValue.Match(token) is { Success: true } pair)
                Named[pair.Groups[1].Value] = Parse(pair.Groups[2].Value);
            else Words.Add(token);
        }

        _formulas = new Formula?[Words.Count];
    }

    public string Text { get; }
    public string Verb { get; }
    public List<string> Words { get; } = [];
    public OrderedDictionary<string, Formula> Named { get; } = [];
    public List<ModelLine> Children { get; } = [];

    /// <summary>The lines of a file that are not indented.</summary>
    /// <param name="error">Makes the exception for a line number and a reason.</param>
    public static List<ModelLine> ReadAll(string text, Func<int, string, Exception> error)
    {
        List<List<ModelLine>> open = [[]];
        foreach ((int index, string raw) in text.Split('\n').Index())
        {
            string content = raw.Trim();
            if (content.Length == 0 || content[0] == '#') continue;
            int indent = raw.Length - raw.TrimStart(' ').Length, depth = indent / 2;
            if (indent % 2 != 0 || depth >= open.Count)
                throw error(index + 1, "lines are indented by two spaces a step");

            var line = new ModelLine(content, reason => error(index + 1, reason));
            open[depth].Add(line);
            open.RemoveRange(depth + 1, open.Count - depth - 1);
            open.Add(line.Children);
        }

        return open[0];
    }

    public Exception Error(string reason) => _error(reason);

    public string Word(int index) => index < Words.Count ? Words[index] : throw Error($"'{Verb}' needs at least {index + 1} values");

    public Vector3 Value(int index, Variables variables)
    {
        string word = Word(index);
        return Work(_formulas[index] ??= Parse(word), variables);
    }

    public Vector3? Value(string key, Variables variables) => Named.TryGetValue(key, out Formula? formula) ? Work(formula, variables) : null;

    public float Number(string key, Variables variables, float otherwise = 0) => Value(key, variables)?.X ?? otherwise;

    /// <summary>Sets every named value of the line, from left to right.</summary>
    public void Assign(Variables variables)
    {
        foreach ((string name, Formula formula) in Named) variables[name] = Work(formula, variables);
    }

    /// <summary>This line and all below it.</summary>
    public IEnumerable<ModelLine> Branch() => Children.SelectMany(child => child.Branch()).Prepend(this);

    private Formula Parse(string text)
    {
        try
        {
            return FormulaParser.Parse(text);
        }
        catch (FormatException fault)
        {
            throw Error(fault.Message);
        }
    }

    private Vector3 Work(Formula formula, Variables variables)
    {
        try
        {
            Vector3 value = formula(variables);
            return float.IsFinite(value.X + value.Y + value.Z) ? value : throw Error("a value is not a number");
        }
        catch (FormatException fault)
        {
            throw Error(fault.Message);
        }
    }
}
