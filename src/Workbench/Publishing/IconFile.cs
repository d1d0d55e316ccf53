/*
 * Draws a sprite as a PNG in several sizes and joins the pictures into one icon file, whose format
 * follows from the extension of the path. Both formats are put together in memory from the same
 * drawing method and written to disk in one go. They differ in their headers: the Windows file
 * lists all pictures at the start, while the macOS file puts a header before each picture.
 */
using System.Buffers.Binary;
using System.Text;
using SkiaSharp;

namespace Workbench;

/// <summary>Writes a sprite as an icon file with several sizes for Windows (.ico) or macOS (.icns).</summary>
internal static class IconFile
{
    /// <summary>
    /// A side is stored in a single byte, so 256 is the largest size that fits, as 0.
    /// </summary>
    private static readonly int[] WindowsSizes = [16, 24, 32, 48, 64, 128, 256];

    /// <summary>
    /// The name tells the reader which size a picture has, so the two must be changed together. It
    /// needs exactly four ASCII letters, because a header has eight bytes.
    /// </summary>
    private static readonly (string Name, int Size)[] MacSizes =
    [
        ("ic11", 32),
        ("ic12", 64),
        ("ic07", 128),
        ("ic08", 256),
        ("ic09", 512),
        ("ic10", 1024),
    ];

    public static void WriteIcon(string sprite, string path) =>
        File.WriteAllBytes(path, path.EndsWith(".icns") ? CreateMacIcon(sprite) : CreateWindowsIcon(sprite));

    private static byte[] CreateWindowsIcon(string sprite)
    {
        var pictures = Array.ConvertAll(WindowsSizes, size => DrawPng(sprite, size));
        using var file = new MemoryStream();
        var writer = new BinaryWriter(file);
        // Three 16-bit numbers with the low byte first: 0, the type 1 for icons, and the number of
        // pictures.
        writer.Write([0, 0, 1, 0, (byte)pictures.Length, 0]);
        // The pictures begin after the header of 6 bytes and an entry of 16 bytes for each: 6 + 16
        // * 7 = 118.
        var start = 6 + 16 * pictures.Length;
        for (var i = 0; i < pictures.Length; i++)
        {
            // A size of 256 is written as 0. Then follow: no palette, one plane, 32 bits per pixel.
            var side = (byte)WindowsSizes[i];
            writer.Write([side, side, 0, 0, 1, 0, 32, 0]);
            writer.Write(pictures[i].Length);
            writer.Write(start);
            start += pictures[i].Length;
        }
        // The order must be that of the entries, whose offsets were added up in that order.
        foreach (var picture in pictures)
            writer.Write(picture);
        return file.ToArray();
    }

    private static byte[] CreateMacIcon(string sprite)
    {
        using var file = new MemoryStream();
        void WriteHeader(string name, int length)
        {
            var bytes = new byte[4];
            // The length counts the header's own 8 bytes and has its high byte first: 100 bytes of
            // content give 108.
            BinaryPrimitives.WriteInt32BigEndian(bytes, length + 8);
            file.Write([.. Encoding.ASCII.GetBytes(name), .. bytes]);
        }
        var pictures = Array.ConvertAll(MacSizes, entry => DrawPng(sprite, entry.Size));
        WriteHeader("icns", pictures.Sum(picture => picture.Length + 8));
        for (var i = 0; i < pictures.Length; i++)
        {
            WriteHeader(MacSizes[i].Name, pictures[i].Length);
            file.Write(pictures[i]);
        }
        return file.ToArray();
    }

    private static byte[] DrawPng(string name, int size)
    {
        var sprite = Sprite.Get(name);
        // The longer side fills the square and the shorter one is centred. A sprite of 200 x 100
        // at size 64 gets the scale 0.32, so it measures 64 x 32 and starts 16 pixels from the
        // top.
        var scale = size / MathF.Max(sprite.SizeInPoints.X, sprite.SizeInPoints.Y);
        var width = sprite.SizeInPoints.X * scale;
        var height = sprite.SizeInPoints.Y * scale;
        using var surface = SKSurface.Create(new SKImageInfo(size, size));
        surface.Canvas.DrawImage(
            sprite.GetImage(scale),
            SKRect.Create((size - width) / 2, (size - height) / 2, width, height),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)
        );
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }
}
