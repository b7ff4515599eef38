using System.Buffers.Binary;
using System.Text;
using SkiaSharp;
using Svg.Skia;

namespace Tidewarden.Content;

/// <summary>The icon of a published program, in the form that each system asks for.</summary>
internal static class ProgramIcon
{
    private static readonly int[] WindowsSizes = [16, 24, 32, 48, 64, 128, 256];

    /// <summary>The names that stand for the sizes. Some sizes have two, of which one is for screens with two pixels a point.</summary>
    private static readonly (string Name, int Size)[] MacSizes =
        [("ic11", 32), ("ic12", 64), ("ic07", 128), ("ic08", 256), ("ic13", 256), ("ic09", 512), ("ic14", 512), ("ic10", 1024)];

    /// <summary>Writes tidewarden.ico, .icns and .png.</summary>
    public static void Write(string drawing, string folder)
    {
        using var svg = new SKSvg();
        SKPicture picture = svg.FromSvg(File.ReadAllText(drawing)) ?? throw new ContentException(drawing, 0, "this SVG cannot be drawn");
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, "tidewarden.ico"), ForWindows(size => Draw(picture, size)));
        File.WriteAllBytes(Path.Combine(folder, "tidewarden.icns"), ForMac(size => Draw(picture, size)));
        File.WriteAllBytes(Path.Combine(folder, "tidewarden.png"), Draw(picture, 256));
    }

    private static byte[] Draw(SKPicture picture, int size)
    {
        return Raster.Png(size, size, canvas =>
        {
            SKRect bounds = picture.CullRect;
            canvas.Scale(size / bounds.Width, size / bounds.Height);
            canvas.Translate(-bounds.Left, -bounds.Top);
            canvas.DrawPicture(picture);
        });
    }

    /// <summary>A list of the pictures, each entry with its size (0 for 256) and place, and the pictures.</summary>
    private static byte[] ForWindows(Func<int, byte[]> draw)
    {
        byte[][] pictures = [.. WindowsSizes.Select(draw)];
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        foreach (int number in (int[])[0, 1, pictures.Length]) writer.Write((short)number);
        int place = 6 + 16 * pictures.Length;
        foreach ((int size, byte[] picture) in WindowsSizes.Zip(pictures))
        {
            writer.Write([(byte)size, (byte)size, 0, 0, 1, 0, 32, 0]);
            writer.Write(picture.Length);
            writer.Write(place);
            place += picture.Length;
        }

        foreach (byte[] picture in pictures) writer.Write(picture);
        return bytes.ToArray();
    }

    private static byte[] ForMac(Func<int, byte[]> draw)
    {
        byte[] pictures = [.. MacSizes.SelectMany(entry => Part(entry.Name, draw(entry.Size)))];
        return Part("icns", pictures);

        static byte[] Part(string name, byte[] content)
        {
            byte[] length = new byte[4];
            BinaryPrimitives.WriteInt32BigEndian(length, 8 + content.Length);
            return [.. Encoding.ASCII.GetBytes(name), .. length, .. content];
        }
    }
}
