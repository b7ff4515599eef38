namespace Tidewarden.Content;

/// <summary>The verbs of a recipe that draw a solid. The first value of each is its colour.</summary>
internal static class SolidVerbs
{
    /// <summary>The keys that a verb takes; null if it draws no solid.</summary>
    public static string[]? KeysOf(string verb) => verb switch
    {
        "box" => ["bevel"],
        "cone" => ["sides", "smooth", "open", "stripes"],
        "lathe" => ["sides", "smooth", "stripes", "bands"],
        "ball" => ["detail", "rough", "seed", "top", "smooth"],
        "slab" => ["peak", "inset", "foot"],
        "beam" => ["thick"],
        "face" => [],
        _ => null,
    };

    public static bool Draw(ModelLine line, Variables variables, Pen pen)
    {
        Vector3 Value(int index) => line.Value(index, variables);
        float Number(string key, float otherwise = 0) => line.Number(key, variables, otherwise);
        Vector3[] Points(int from, int least) => [.. Enumerable.Range(from, Math.Max(least, line.Words.Count - from)).Select(Value)];
        Vector3 Color(string key) => line.Value(key, variables) ?? Value(0);
        bool smooth = line.Named.ContainsKey("smooth");

        switch (line.Verb)
        {
            case "box":
                Solids.Box(pen, Value(0), new Vector3(Value(1).X, Value(2).X, Value(3).X), Number("bevel", 0.035f));
                return true;
            case "cone":
                Vector3 foot = new(Value(1).X, 0, 0), head = new(Value(2).X, Value(3).X, 0);
                int sides = (int)Number("sides", 8);
                RoundSolids.Lathe(pen, [foot, head], sides, smooth, Value(0), Color("stripes"), Value(0));
                if (line.Named.ContainsKey("open")) return true;
                RoundSolids.Lid(pen, foot, sides, Value(0));
                RoundSolids.Lid(pen, head, sides, Value(0));
                return true;
            case "lathe":
                RoundSolids.Lathe(pen, Points(1, 2), (int)Number("sides", 12), smooth, Value(0), Color("stripes"), Color("bands"));
                return true;
            case "ball":
                RoundSolids.Ball(pen, Value(1), (int)Number("detail", 1), smooth, Value(0), Color("top"), Number("rough"), (int)Number("seed"));
                return true;
            case "slab":
                Solids.Slab(pen, Value(0), Color("foot"), Points(2, 3), Value(1).X, Number("peak"), Number("inset"));
                return true;
            case "beam":
                Solids.Beam(pen, Value(0), Value(1), Value(2), Value(3).X, Number("thick", Value(3).X));
                return true;
            case "face":
                pen.Polygon(Value(0), Points(1, 3));
                return true;
            default:
                return false;
        }
    }
}
