/*
 * Turns a sprite into a Windows or macOS icon file. WriteIcon chooses the format by the extension,
 * and the chosen method draws a PNG for each size, because the headers need the lengths of the
 * finished pictures. The bytes are collected in memory, so the file is written only once all
 * pictures have been drawn.
 */
using System.Buffers.Binary;
using System.Text;
using SkiaSharp;

namespace Workbench;

/// <summary>Writes a sprite as an icon file with several sizes for Windows (.ico) or macOS (.icns).</summary>
internal static class IconFileWriter
{
    /// <summary>
    /// Sizes above 256 cannot be expressed in the one-byte fields of an entry.
    /// </summary>
    private static readonly int[] WindowsIconSizes = [16, 24, 32, 48, 64, 128, 256];

    /// <summary>
    /// Each four-letter name stands for a fixed picture size in the file format, so a name and its
    /// size belong together.
    /// </summary>
    private static readonly (string Name, int Size)[] MacIconSizes =
    [
        ("ic11", 32),
        ("ic12", 64),
        ("ic07", 128),
        ("ic08", 256),
        ("ic09", 512),
        ("ic10", 1024),
    ];

    /// <summary>
    /// The comparison is case-sensitive, and any path that does not end in ".icns" gets the Windows
    /// format.
    /// </summary>
    public static void WriteIcon(string sprite, string path) =>
        File.WriteAllBytes(path, path.EndsWith(".icns") ? CreateMacIcon(sprite) : CreateWindowsIcon(sprite));

    private static byte[] CreateWindowsIcon(string sprite)
    {
        const int HeaderBytes = 6,
            EntryBytes = 16;
        // The types matter, not only the values: BinaryWriter writes two bytes for a short and one
        // for a byte, and the reader expects exactly these widths.
        const short Reserved = 0,
            IconType = 1,
            ColorPlanes = 1,
            BitsPerPixel = 32;
        const byte NoPalette = 0,
            SideOf256Pixels = 0;
        var pictures = Array.ConvertAll(WindowsIconSizes, size => DrawSpriteAsPng(sprite, size));
        using var file = new MemoryStream();
        var writer = new BinaryWriter(file);
        writer.Write(Reserved);
        writer.Write(IconType);
        writer.Write((short)pictures.Length);
        // Offsets count from the start of the file. With seven sizes the first picture starts at 6
        // + 16 * 7 = 118; if it has 500 bytes, the second starts at 618.
        var pictureStart = HeaderBytes + EntryBytes * pictures.Length;
        for (var i = 0; i < pictures.Length; i++)
        {
            // A byte ends at 255, so the format writes 256 as 0.
            var side = WindowsIconSizes[i] == 256 ? SideOf256Pixels : (byte)WindowsIconSizes[i];
            writer.Write([side, side, NoPalette, (byte)Reserved]);
            writer.Write(ColorPlanes);
            writer.Write(BitsPerPixel);
            writer.Write(pictures[i].Length);
            writer.Write(pictureStart);
            pictureStart += pictures[i].Length;
        }
        // Follows the order of the entries, or their offsets would point at the wrong pictures.
        foreach (var picture in pictures)
            writer.Write(picture);
        return file.ToArray();
    }

    private static byte[] CreateMacIcon(string sprite)
    {
        const int HeaderBytes = 8;
        using var file = new MemoryStream();
        void WriteHeader(string name, int contentBytes)
        {
            var totalBytes = new byte[4];
            // macOS icons store numbers with the high byte first, unlike BinaryWriter, so the
            // bytes are arranged by hand. The length includes the header itself.
            BinaryPrimitives.WriteInt32BigEndian(totalBytes, HeaderBytes + contentBytes);
            file.Write([.. Encoding.ASCII.GetBytes(name), .. totalBytes]);
        }
        var pictures = Array.ConvertAll(MacIconSizes, entry => DrawSpriteAsPng(sprite, entry.Size));
        // The outer header covers the whole file: each picture with its own header, plus the 8
        // bytes that WriteHeader adds.
        WriteHeader("icns", pictures.Sum(picture => HeaderBytes + picture.Length));
        for (var i = 0; i < pictures.Length; i++)
        {
            WriteHeader(MacIconSizes[i].Name, pictures[i].Length);
            file.Write(pictures[i]);
        }
        return file.ToArray();
    }

    private static byte[] DrawSpriteAsPng(string spriteName, int size)
    {
        var sprite = Sprite.Get(spriteName);
        // Scales by the longer side, so the sprite keeps its proportions and fits the square. At
        // size 128, a sprite of 50 x 100 becomes 64 x 128, with 32 pixels free on the left and
        // right.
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
