namespace Tidewarden.Content;

/// <summary>Renders a "music" recipe: parts, sections and their order, in four-four time, as a loop without a seam.</summary>
internal sealed class Song
{
    private const double LatenessSeconds = 0.006;

    private readonly List<SongPart> _parts = [];
    private readonly List<SongSection> _order = [];
    private readonly double _barSeconds;
    private readonly float _swing;
    private readonly float _loudness;

    public Song(RecipeBook book, RecipeLine recipe)
    {
        recipe.AllowOnly("tempo", "swing", "loudness");
        _barSeconds = 4 * 60.0 / (recipe.Number("tempo", 30, 300) ?? throw recipe.Error("the tempo is missing"));
        _swing = recipe.Number("swing", 0, 0.5f) ?? 0;
        _loudness = recipe.Number("loudness", -50, -6) ?? -26;

        var sections = new Dictionary<string, SongSection>();
        foreach (RecipeLine line in recipe.Body)
        {
            switch (line.Words[0])
            {
                case "part":
                    _parts.Add(new SongPart(line, book));
                    break;
                case "section":
                    sections[line.Word(1, "the section's name")] = new SongSection(line, book, _parts, sections);
                    break;
                case "play":
                    _order.AddRange(line.Words[1..].Select(name =>
                        sections.GetValueOrDefault(name) ?? throw line.Error($"there is no section '{name}' above")));
                    break;
                default:
                    throw line.Error("a line of music begins with part, section or play");
            }
        }
        if (!_order.Any(section => _parts.Any(part => section.NotesOf(part).Any()))) throw recipe.Error("nothing is played here");
    }

    public Track Render()
    {
        int frames = Track.Frames(_order.Sum(section => section.Bars) * _barSeconds);
        int capacity = frames + Track.Frames(6);
        Stem[] sides = [new(capacity), new(capacity)];
        var intoRoom = new Stem(capacity);
        foreach (SongPart part in _parts)
        {
            Span<float> samples = Play(part, new Stem(capacity)).Samples;
            float gain = Loudness.Gain(part.Level - Loudness.WhilePlaying(samples));
            (float right, float left) = MathF.SinCos((part.Pan + 1) * MathF.PI / 4);
            sides[0].Add(samples, 0, gain * left);
            sides[1].Add(samples, 0, gain * right);
            intoRoom.Add(samples, 0, gain * part.Room);
        }

        foreach ((int side, Stem stem) in sides.Index())
        {
            stem.Add(Room.Echo(intoRoom.Samples, side), 0, 1);
            stem.WrapAt(frames);
        }
        float loudness = sides.Average(side => Loudness.WhilePlaying(side.Samples));
        return new Track(sides[0].Samples.ToArray(), sides[1].Samples.ToArray()).Amplify(_loudness - loudness);
    }

    private Stem Play(SongPart part, Stem stem)
    {
        // Nobody plays two notes alike or dead on the beat; the seed makes every build play them the same.
        var random = new Random(_parts.IndexOf(part));
        int firstBar = 0;
        foreach (SongSection section in _order)
        {
            foreach (ScoreNote note in section.NotesOf(part))
            {
                double start = SecondsAt(firstBar + note.Start);
                double length = SecondsAt(firstBar + note.Start + note.Length) - start;
                float gain = (note.Start * 2 % 1 == 0 ? 1 : 0.88f) * (0.85f + 0.15f * random.NextSingle());
                part.Play(stem, note, section.ChordAt(note.Start), start + random.NextDouble() * LatenessSeconds, length, gain);
            }
            firstBar += section.Bars;
        }
        return stem;
    }

    /// <summary>Swing lengthens the first half of every beat at the cost of the second.</summary>
    private double SecondsAt(double bar)
    {
        double beat = bar * 4, within = beat % 1;
        return (beat + _swing * Math.Min(within, 1 - within)) * _barSeconds / 4;
    }
}
