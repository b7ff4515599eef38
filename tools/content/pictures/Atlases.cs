using SkiaSharp;

namespace Tidewarden.Content;

/// <summary>Puts pictures on pages, so that a screen is drawn from few textures.</summary>
internal static class Atlases
{
    private const int WidestPage = 4096;
    private const int TallestPage = 2048;
    private const int LargestOnPage = 700;

    // Around each picture its edge is repeated this far, and all begin at multiples of it: two smaller levels stay clean.
    private const int Gutter = 4;

    private sealed record Place(Asset Picture, int X, int Y);

    /// <summary>The build's assets, each picture replaced by its sprite, and the pages.</summary>
    public static IReadOnlyList<Asset> Make(ContentBuild build)
    {
        var result = new AssetSet();
        var pages = new List<(string Name, string Archive, List<Place> Places)>();
        foreach (Asset asset in build.Assets.Where(asset => asset.Picture == null)) result.Add(asset);
        foreach (var pictures in build.Assets.Where(asset => asset.Picture != null && !HostedPictures.Has(asset)).GroupBy(PageArchive))
        {
            if (pictures.Key is not { } archive)
                foreach (Asset picture in pictures) AddAlone(result, picture);
            else
                pages.AddRange(Pack(pictures).Select((places, index) => ($"pages/{archive}/page{index}", archive, places)));
        }

        CacheKey code = build.Key("tools/content/pictures");
        build.ForEach(pages, page =>
        {
            CacheKey key = code.With(page.Places.Select(place => $"{place.Picture.Data.Hash} {place.X} {place.Y}"));
            Blob data = build.Remember(key, () => Draw(page.Places));
            result.Add(new Asset(page.Name, ".png", data, []) { Archive = page.Archive });
            foreach (Place place in page.Places) result.Add(Sprite(place, page.Name));
        });
        return [.. result];
    }

    /// <summary>Null for a picture that is a page by itself.</summary>
    private static string? PageArchive(Asset picture) => picture switch
    {
        { Picture: { OwnPage: true } or { Height: > LargestOnPage } or { Width: > 2 * LargestOnPage } } => null,
        { Picture: { Width: > LargestOnPage, Height: > LargestOnPage / 2 } } => null,
        { Archive: ArchiveNames.Kit or ArchiveNames.Icons or ArchiveNames.Common } => ArchiveNames.Atlas,
        _ => picture.Archive,
    };

    private static void AddAlone(AssetSet result, Asset picture)
    {
        // Pictures are decoded by what their bytes say, whatever the ending.
        result.Add(picture with { Ending = ".png", Picture = null });
        result.Add(Sprite(new Place(picture, 0, 0), picture.Name));
    }

    private static Asset Sprite(Place place, string page) =>
        place.Picture with { Data = Blob.Of(place.Picture.Picture!.SpriteOn(page, place.X, place.Y)), Uses = [page], Picture = null };

    /// <summary>Rows of pictures, the tallest first. The kit comes before all else, so that it is never spread over two pages.</summary>
    private static List<List<Place>> Pack(IEnumerable<Asset> pictures)
    {
        var pages = new List<List<Place>>();
        var rows = new List<(int Page, int Top, int Height, int Used)>();
        int foot = TallestPage, pageWidth = WidthFor(pictures);
        foreach (Asset picture in pictures.OrderBy(picture => picture.Archive switch { ArchiveNames.Kit => 0, ArchiveNames.Icons => 1, _ => 2 })
            .ThenByDescending(picture => picture.Picture!.Height).ThenBy(picture => picture.Name, StringComparer.Ordinal))
        {
            int width = Cell(picture.Picture!.Width), height = Cell(picture.Picture.Height);
            int index = rows.FindIndex(row => row.Height >= height && row.Used + width <= pageWidth);
            if (index < 0)
            {
                if (foot + height > TallestPage)
                {
                    pages.Add([]);
                    foot = 0;
                }
                index = rows.Count;
                rows.Add((pages.Count - 1, foot, height, 0));
                foot += height;
            }
            var row = rows[index];
            pages[row.Page].Add(new Place(picture, row.Used + Gutter, row.Top + Gutter));
            rows[index] = row with { Used = row.Used + width };
        }
        return pages;
    }

    /// <summary>About as wide as high, as long as one page can hold them all.</summary>
    private static int WidthFor(IEnumerable<Asset> pictures)
    {
        double area = pictures.Sum(picture => (double)Cell(picture.Picture!.Width) * Cell(picture.Picture.Height));
        int widest = pictures.Max(picture => Cell(picture.Picture!.Width));
        return Math.Min(WidestPage, (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(widest, Math.Sqrt(area * 1.3))));
    }

    private static int Cell(int pixels) => (pixels + 3 * Gutter - 1) / Gutter * Gutter;

    private static byte[] Draw(List<Place> places) => Raster.Png(
        places.Max(place => place.X - Gutter + Cell(place.Picture.Picture!.Width)),
        places.Max(place => place.Y - Gutter + Cell(place.Picture.Picture!.Height)), canvas =>
        {
            foreach ((Asset picture, int x, int y) in places)
            {
                using SKBitmap bitmap = SKBitmap.Decode(picture.Data.Read());
                using SKShader shader = bitmap.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, SKMatrix.CreateTranslation(x, y));
                using var paint = new SKPaint { Shader = shader, BlendMode = SKBlendMode.Src };
                canvas.DrawRect(x - Gutter, y - Gutter, Cell(bitmap.Width), Cell(bitmap.Height), paint);
            }
        });
}
