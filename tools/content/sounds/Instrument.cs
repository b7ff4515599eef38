namespace Tidewarden.Content;

/// <summary>Layers that sound together for one note.</summary>
internal sealed class Instrument(Layer[] layers)
{
    /// <summary>A note is rendered a few times and these are played in turn: cheap, and a drum still never sounds like a machine.</summary>
    private const int Takes = 3;

    private readonly Dictionary<(float Note, float Length, int Take), float[]> _rendered = [];
    private int _played;

    public static Instrument Read(RecipeLine recipe)
    {
        recipe.AllowOnly();
        if (recipe.Body.Count == 0) throw recipe.Error("an instrument needs a layer");
        recipe.Body.ForEach(line => line.AllowOnly(Layer.Options));
        return new Instrument([.. recipe.Body.Select(line => new Layer(line.Words[0], line))]);
    }

    public float[] Play(float note, float length)
    {
        int take = _played++ % Takes;
        var key = (note, MathF.Round(length, 3), take);
        if (_rendered.TryGetValue(key, out float[]? known)) return known;

        var random = new Random((int)note * Takes + take);
        var sum = new Stem();
        foreach (Layer layer in layers) sum.Add(layer.Render(Pitch.Hertz(note), length, random), 0, 1);
        return _rendered[key] = sum.Samples.ToArray();
    }
}
