namespace Tidewarden.Engine;

/// <summary>The ways in which a mesh can be drawn; each has its shader.</summary>
public enum Surface
{
    /// <summary>Its light is in its colours already. The cheapest.</summary>
    Baked,

    /// <summary>Lit while it is drawn, without shadows: for what turns or shines.</summary>
    Lit,

    /// <summary>A picture times its colours.</summary>
    Picture,

    /// <summary>A picture that "_Percent" blurs around its middle, as if it turned fast.</summary>
    Turning,

    /// <summary>Takes its shadows from the <see cref="GroundMap"/> above it.</summary>
    Ground,

    /// <summary>The water near a shore, from the <see cref="GroundMap"/> above it. It stays on the sea when its island sinks.</summary>
    Shallows,

    Sea,

    /// <summary>"_Percent" is the time of day, from midnight to midnight.</summary>
    Sky,
}

/// <summary>A surface with named numbers, colours and pictures.</summary>
public sealed class Material(Surface surface)
{
    /// <summary>Multiplies every colour. With an alpha below 1 the mesh is seen through.</summary>
    public const string Tint = "_Color";

    /// <summary>A number that multiplies the tint's alpha.</summary>
    public const string Alpha = "_Alpha";

    /// <summary>A number: 1 makes a lit surface twice as bright.</summary>
    public const string Lightness = "_Lightness";

    public const string MainPicture = "_MainTex";
    public const string Percent = "_Percent";

    private Dictionary<string, Vector4> _values = [];
    private Dictionary<string, Texture?> _pictures = [];

    public Surface Surface => surface;

    /// <summary>Water has no end, and its pattern must be without seams.</summary>
    internal bool RepeatsPicture => surface is Surface.Sea or Surface.Shallows;

    /// <summary>Reads a surface and any values: "lit", "turning; _Percent = 0.5", "baked; _Color = #FF0000 50%".</summary>
    public static Material Parse(string text)
    {
        string[] parts = text.Split(';', StringSplitOptions.TrimEntries);
        var material = new Material(Enum.Parse<Surface>(parts[0], ignoreCase: true));
        foreach (string part in parts.Skip(1))
        {
            if (part.Split('=', StringSplitOptions.TrimEntries) is not [var name, var value])
                throw new FormatException($"\"{part}\" names no value");
            if (Color.TryParse(value, out Color color)) material.SetColor(name, color);
            else if (value.Contains(' ')) material.SetVector(name, new Vector4(Numbers.Parse(value, 4)));
            else material.SetFloat(name, Numbers.One(value));
        }

        return material;
    }

    public Material Copy(Surface? other = null) => new(other ?? surface) { _values = new(_values), _pictures = new(_pictures) };

    public float GetFloat(string name, float otherwise = 0) => _values.TryGetValue(name, out Vector4 value) ? value.X : otherwise;

    public void SetFloat(string name, float value) => _values[name] = new Vector4(value, 0, 0, 0);

    public Vector4 GetVector(string name, Vector4 otherwise = default) => _values.GetValueOrDefault(name, otherwise);

    public void SetVector(string name, Vector4 value) => _values[name] = value;

    /// <summary>White when it was never set.</summary>
    public Color GetColor(string name) => _values.TryGetValue(name, out Vector4 v) ? new Color(v.X, v.Y, v.Z, v.W) : Color.White;

    public void SetColor(string name, Color color) => _values[name] = new Vector4(color.R, color.G, color.B, color.A);

    public Texture? GetTexture(string name) => _pictures.GetValueOrDefault(name);

    public void SetTexture(string name, Texture? texture)
    {
        _pictures[name] = texture;
        if (RepeatsPicture) texture?.Repeats = true;
    }
}
