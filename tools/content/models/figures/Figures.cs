using System.Text;
using SkiaSharp;

namespace Tidewarden.Content;

/// <summary>What a "figure" entry becomes: a sprite for each look of each piece, and the rest pose for the skeletons that name it.</summary>
internal sealed class Figures
{
    private readonly string _name;
    private readonly FigureCamera _camera;
    private readonly List<Piece> _pieces;
    private readonly (string Name, List<Piece> Pieces)[] _skins;

    private Figures(ModelBook book, ModelLine entry)
    {
        Variables palette = book.Palette(null);
        _name = entry.Word(0);
        _camera = new FigureCamera(
            Turns.ToViewer(entry.Number("above", palette, 10)), entry.Number("points", palette, 100), entry.Number("pixels", palette, 2));
        _pieces = Model(book, entry, null);
        _skins = [.. entry.Children.Where(line => line.Verb == "skin").Select(skin => (skin.Word(0), Model(book, entry, skin)))];
        static IEnumerable<string> Names(List<Piece> pieces) => pieces.SelectMany(piece => piece.Looks.Keys.Prepend(piece.Name));
        foreach ((string name, List<Piece> pieces) in _skins)
            if (!Names(pieces).SequenceEqual(Names(_pieces)))
                throw entry.Error($"the skin '{name}' must keep all pieces and looks");
    }

    public static void Add(AssetSet assets, ModelBook book, ModelLine entry) => new Figures(book, entry).AddTo(assets);

    private static List<Piece> Model(ModelBook book, ModelLine entry, ModelLine? skin)
    {
        var modeller = new Modeller(book, book.Palette(null)) { Pieces = [] };
        modeller.AddFigure(entry, skin);
        if (modeller.Shape.Triangles > 0) throw entry.Error("every solid of a figure belongs in a piece");
        return modeller.Pieces.Count > 0 ? modeller.Pieces : throw entry.Error($"'{entry.Word(0)}' is empty");
    }

    // Pieces move apart, and a shadow would stay behind: so they shade each other only where the recipe says so.
    private static PieceView ViewOf(Shape shape, Piece piece, List<Piece> all)
    {
        Piece ground = piece.IsInlaid ? piece.Parent ?? piece : piece;
        Shape? hiding = ground == piece ? null : new Shape { Corners = [.. ground.AtRest] };
        IEnumerable<Corner> shadows = all.Where(other => other.Shades && other.Parent == ground && other != piece).SelectMany(other => other.AtRest);
        return new PieceView(shape, new Shape { Corners = [.. shadows, .. hiding?.Corners ?? []] }, hiding);
    }

    private static string Text(Vector2 points) => FormattableString.Invariant($"{points.X:0.###},{points.Y:0.###}");

    private void AddTo(AssetSet assets)
    {
        Drawn[] drawn = SideBySide.Map(Enumerable.Range(0, _pieces.Count), Draw);
        var text = new StringBuilder($"pictures {_name}-\n");
        foreach (Piece piece in _pieces)
        {
            Vector2 at = _camera.ToPoints(piece.Joint - (piece.Parent?.Joint ?? Vector3.Zero));
            text.Append($"bone {piece.Name} on={piece.Parent?.Name ?? "root"} at={Text(at)}\n");
        }

        foreach ((Piece piece, Vector2 middle, Picture[] pictures) in drawn.OrderBy(one => one.Piece.Layer))
        {
            string shown = pictures is [var first, ..] ? $" picture={first.Name} at={Text(middle - _camera.ToPoints(piece.Joint))}" : "";
            text.Append($"slot {piece.Name}{shown}\n");
        }

        Picture[] all = [.. drawn.SelectMany(one => one.Pictures)];
        foreach ((string skin, _) in _skins)
        {
            text.Append($"skin {skin}\n");
            foreach (Picture picture in all.Where(picture => picture.Skin == skin))
                text.Append($"  {picture.Plain}={picture.Name}\n");
        }

        foreach (Picture picture in all)
        {
            SKImageInfo size = SKBitmap.DecodeBounds(picture.Png);
            var shape = new PictureShape(size.Width, size.Height) { PixelsPerPoint = _camera.PixelsPerPoint };
            assets.AddPicture($"{_name}-{picture.Name}", picture.Png, shape);
        }

        assets.Add(_name, ".figure", Encoding.UTF8.GetBytes(text.ToString()), all.Select(picture => $"{_name}-{picture.Name}"));
    }

    private Drawn Draw(int index)
    {
        Piece piece = _pieces[index];
        (string Name, Shape Shape)[] plain = [.. piece.Pictures];
        List<(string Plain, string? Skin, PieceView View)> wanted =
            [.. plain.Select(one => (one.Name, (string?)null, ViewOf(one.Shape, piece, _pieces)))];
        foreach ((string skin, List<Piece> pieces) in _skins)
        {
            foreach (((string name, Shape shape), (_, Shape usual)) in pieces[index].Pictures.Zip(plain))
                if (!shape.Corners.SequenceEqual(usual.Corners))
                    wanted.Add((name, skin, ViewOf(shape, pieces[index], pieces)));
        }

        if (wanted.TrueForAll(one => one.View.Shape.Triangles == 0)) return new Drawn(piece, default, []);
        (Vector2 middle, byte[][] pngs) = _camera.Draw([.. wanted.Select(one => one.View)]);
        if (pngs.Length == 0) throw piece.Line.Error($"nothing of '{piece.Name}' can be seen");
        return new Drawn(piece, middle, [.. wanted.Zip(pngs, (one, png) => new Picture(one.Plain, one.Skin, png))]);
    }

    private sealed record Drawn(Piece Piece, Vector2 Middle, Picture[] Pictures);

    /// <param name="Plain">The name of the picture that it is, or stands in for in its skin.</param>
    private sealed record Picture(string Plain, string? Skin, byte[] Png)
    {
        public string Name => Skin == null ? Plain : $"{Plain}-{Skin}";
    }
}
