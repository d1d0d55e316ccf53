using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>Turns SVG into recorded drawing. Reading SVG is slow, so each recording is kept in the user's cache under its text's hash.</summary>
internal static partial class SvgCache
{
    private static readonly Lock ReaderLock = new();

    private static readonly string CacheFolder = $"drawings-{SkiaSharpVersion.NativeMinimum}";

    /// <param name="cropped">The recording's cull rectangle is what its pixels cover. Finding that takes longer than drawing it.</param>
    public static SKPicture GetDrawing(string svg, bool cropped = false)
    {
        var name = $"{CacheFolder}/{CacheFiles.GetHashName(svg)}{(cropped ? "-cropped" : "")}";
        if (CacheFiles.Read(name) is { } bytes && SKPicture.Deserialize(bytes) is { } kept)
            return kept;

        using var recorder = new SKPictureRecorder();
        lock (ReaderLock)
        {
            using var reader = new SKSvg();
            var whole = reader.FromSvg(svg) ?? throw new InvalidDataException("The SVG draws nothing");
            // A figure's parts may reach far out of its frame, as the rope does on which one hangs.
            whole.Playback(
                recorder.BeginRecording(SKRect.Inflate(whole.CullRect, whole.CullRect.Width, 2 * whole.CullRect.Height), useRTree: true)
            );
        }
        var picture = recorder.EndRecording();
        if (cropped)
        {
            using var whole = picture;
            recorder.BeginRecording(FindVisibleArea(whole)).DrawPicture(whole);
            picture = recorder.EndRecording();
        }
        using var data = picture.Serialize();
        CacheFiles.Write(name, data.ToArray());
        return picture;
    }

    /// <summary>Finds a file that is no drawing, without the time that reading all of it takes.</summary>
    /// <exception cref="Exception">It is none.</exception>
    public static void ThrowIfInvalid(string svg)
    {
        using var reader = XmlReader.Create(new StringReader(svg));
        reader.MoveToContent();
        if (reader.LocalName != "svg" || ViewValues.ParseNumbers(reader.GetAttribute("viewBox") ?? "").Length != 4)
            throw new InvalidDataException("The file is not an SVG with a viewBox");
        while (reader.Read()) { }
    }

    /// <summary>A document with only some elements of another, shown even if hidden there, and the definitions that they use.</summary>
    public static string ExtractElements(XElement root, IEnumerable<XElement> elements)
    {
        var copies = elements
            .Select(element =>
            {
                var copy = new XElement(element);
                copy.SetAttributeValue("display", null);
                return element
                    .Ancestors()
                    .Where(outer => outer != root)
                    .Aggregate(copy, (inner, outer) =>
                        new XElement(outer.Name, outer.Attributes().Where(attribute => attribute.Name != "display"), inner)
                    );
            })
            .ToList();

        var known = root.Descendants(root.Name.Namespace + "defs").Elements().ToLookup(definition => (string?)definition.Attribute("id"));
        var used = new List<XElement>();
        var open = new Queue<XElement>(copies);
        while (open.TryDequeue(out var element))
            foreach (var attribute in element.DescendantsAndSelf().Attributes())
                if (ReferencePattern().Match(attribute.Value) is { Success: true } reference)
                    foreach (var definition in known[reference.Groups[1].Value].Except(used).ToList())
                    {
                        used.Add(definition);
                        open.Enqueue(definition);
                    }
        return new XElement(root.Name, root.Attributes(), new XElement(root.Name.Namespace + "defs", used), copies).ToString(
            SaveOptions.DisableFormatting
        );
    }

    /// <summary>
    /// Where a small copy has any colour, with a margin. The recording's own bounds count clipped shapes whole: a present with a
    /// shaded side would take as many pixels as the screen.
    /// </summary>
    private static SKRect FindVisibleArea(SKPicture drawing)
    {
        var all = drawing.CullRect;
        var scale = MathF.Min(1, 256 / MathF.Max(all.Width, all.Height));
        using var copy = new SKBitmap((int)MathF.Ceiling(all.Width * scale) + 1, (int)MathF.Ceiling(all.Height * scale) + 1);
        using (var canvas = new SKCanvas(copy))
        {
            canvas.Clear();
            canvas.Scale(scale);
            canvas.Translate(-all.Left, -all.Top);
            canvas.DrawPicture(drawing);
        }

        var (left, top, right, bottom) = (copy.Width, copy.Height, 0, 0);
        var pixels = copy.GetPixelSpan();
        for (var i = 0; i < copy.Width * copy.Height; i++)
        {
            if (pixels[i * copy.BytesPerPixel + 3] == 0)
                continue;
            var (y, x) = Math.DivRem(i, copy.Width);
            (left, top, right, bottom) = (Math.Min(left, x), Math.Min(top, y), Math.Max(right, x + 1), Math.Max(bottom, y + 1));
        }
        var ink = right == 0 ? SKRect.Empty : new SKRect(left / scale, top / scale, right / scale, bottom / scale);
        ink.Offset(all.Left, all.Top);
        return SKRect.Inflate(ink, 3 + 1 / scale, 3 + 1 / scale);
    }

    [GeneratedRegex(@"^(?:url\()?#([^)]+)")]
    private static partial Regex ReferencePattern();
}
