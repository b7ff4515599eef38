using System.Globalization;

namespace Tidewarden.Content;

/// <summary>Every value of a recipe is three numbers: a point, a colour, or one number three times.</summary>
internal delegate Vector3 Formula(Variables variables);

/// <summary>Reads a formula such as <c>level>2?roof:wood*.9</c> or <c>0,height/2,-1</c>. Formulas have no spaces.</summary>
internal sealed class FormulaParser
{
    // From the loosest binding to the tightest; of two signs that begin alike the longer comes first.
    private static readonly (string Sign, Func<Vector3, Vector3, Vector3> Apply)[][] Operators =
    [
        [("||", (a, b) => Truth(a.X != 0 || b.X != 0))],
        [("&&", (a, b) => Truth(a.X != 0 && b.X != 0))],
        [
            ("==", (a, b) => Truth(a == b)), ("!=", (a, b) => Truth(a != b)), ("<=", (a, b) => Truth(a.X <= b.X)),
            (">=", (a, b) => Truth(a.X >= b.X)), ("<", (a, b) => Truth(a.X < b.X)), (">", (a, b) => Truth(a.X > b.X)),
        ],
        [("+", (a, b) => a + b), ("-", (a, b) => a - b)],
        [("*", (a, b) => a * b), ("/", (a, b) => a / b), ("%", (a, b) => new Vector3(a.X % b.X))],
    ];

    private readonly string _text;
    private int _at;

    private FormulaParser(string text) => _text = text;

    /// <exception cref="FormatException">The text is no formula.</exception>
    public static Formula Parse(string text)
    {
        var parser = new FormulaParser(text);
        Formula formula = parser.Tuple();
        return parser._at == text.Length ? formula : throw parser.Unexpected();
    }

    private static Vector3 Truth(bool holds) => holds ? Vector3.One : Vector3.Zero;

    private FormatException Unexpected() => new($"'{_text}' cannot be read from its character {_at + 1} on");

    private bool Take(string sign)
    {
        if (!_text.AsSpan(_at).StartsWith(sign)) return false;
        _at += sign.Length;
        return true;
    }

    private string TakeWhile(Func<char, bool> belongs)
    {
        int from = _at;
        while (_at < _text.Length && belongs(_text[_at])) _at++;
        return _text[from.._at];
    }

    private T Closed<T>(T inside) => Take(")") ? inside : throw Unexpected();

    private List<Formula> List()
    {
        List<Formula> items = [Choice()];
        while (Take(",")) items.Add(Choice());
        return items;
    }

    private Formula Tuple() => List() switch
    {
        [var only] => only,
        [var x, var y] => v => new Vector3(x(v).X, y(v).X, 0),
        [var x, var y, var z] => v => new Vector3(x(v).X, y(v).X, z(v).X),
        _ => throw new FormatException($"'{_text}' has more than three numbers"),
    };

    private Formula Choice()
    {
        Formula condition = Operation(0);
        if (!Take("?")) return condition;
        Formula yes = Choice(), no = Take(":") ? Choice() : throw Unexpected();
        return v => condition(v).X != 0 ? yes(v) : no(v);
    }

    private Formula Operation(int binding)
    {
        if (binding == Operators.Length) return Operand();
        Formula result = Operation(binding + 1);
        while (Array.Find(Operators[binding], candidate => Take(candidate.Sign)).Apply is { } apply)
        {
            Formula left = result, right = Operation(binding + 1);
            result = v => apply(left(v), right(v));
        }

        return result;
    }

    private Formula Operand()
    {
        if (Take("(")) return Closed(Tuple());
        if (Take("-"))
        {
            Formula negated = Operand();
            return v => -negated(v);
        }

        if (Take("#"))
        {
            byte[] rgb = TakeWhile(char.IsAsciiHexDigit) is { Length: 6 } digits ? Convert.FromHexString(digits) : throw Unexpected();
            Vector3 color = new Vector3(rgb[0], rgb[1], rgb[2]) / 255;
            return _ => color;
        }

        if (TakeWhile(c => char.IsAsciiDigit(c) || c == '.') is { Length: > 0 } number)
        {
            var value = new Vector3(float.TryParse(number, CultureInfo.InvariantCulture, out float read) ? read : throw Unexpected());
            return _ => value;
        }

        string name = TakeWhile(char.IsAsciiLetterOrDigit);
        if (name.Length == 0) throw Unexpected();
        return Take("(") ? Call(name, Closed(List())) : v => v[name];
    }

    private static Formula Call(string name, List<Formula> arguments) => (name, arguments) switch
    {
        ("sin", [var a]) => v => new Vector3(float.SinPi(a(v).X / 180)),
        ("cos", [var a]) => v => new Vector3(float.CosPi(a(v).X / 180)),
        ("angle", [var x, var y]) => v => new Vector3(float.Atan2Pi(x(v).X, y(v).X) * 180),
        ("length", [var x, var y]) => v => new Vector3(float.Hypot(x(v).X, y(v).X)),
        ("abs", [var a]) => v => Vector3.Abs(a(v)),
        ("deep", [var a]) => v => a(v) * Vector3.Lerp(a(v), Vector3.One, 0.68f) * 0.95f,
        ("floor", [var a]) => v => new Vector3(MathF.Floor(a(v).X)),
        ("pow", [var a, var b]) => v => new Vector3(MathF.Pow(a(v).X, b(v).X)),
        ("min", [var a, var b]) => v => Vector3.Min(a(v), b(v)),
        ("max", [var a, var b]) => v => Vector3.Max(a(v), b(v)),
        ("mix", [var a, var b, var t]) => v => Vector3.Lerp(a(v), b(v), t(v)),
        ("step", [var from, var to, var a]) => v => new Vector3(Noise.Step(from(v).X, to(v).X, a(v).X)),
        ("chance", [var a]) => v => new Vector3(Noise.At((int)MathF.Round(a(v).X * 100), 0, 0)),
        _ => throw new FormatException($"there is no function '{name}' of {arguments.Count} values"),
    };
}
