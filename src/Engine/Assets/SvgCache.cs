using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>
/// Converts SVG to recorded drawings. Reading SVG is slow, so recordings are cached in the user's cache folder under the hash of the SVG
/// text.
/// </summary>
internal static partial class SvgCache
{
    private static readonly Lock SvgReaderLock = new();

    private static readonly string CacheFolder = $"drawings-{SkiaSharpVersion.NativeMinimum}";

    /// <param name="cropped">
    /// True if the cull rectangle of the recording must be the area that is really drawn. Finding this area takes longer than drawing it.
    /// </param>
    public static SKPicture GetDrawing(string svg, bool cropped = false)
    {
        var name = $"{CacheFolder}/{CacheFiles.ComputeHash(svg)}{(cropped ? "-cropped" : "")}";
        var cachedBytes = CacheFiles.Read(name);
        var cachedDrawing = cachedBytes is null ? null : SKPicture.Deserialize(cachedBytes);
        if (cachedDrawing is not null)
            return cachedDrawing;

        var drawing = cropped ? CreateCroppedDrawing(svg) : CreateDrawing(svg);
        using var data = drawing.Serialize();
        CacheFiles.Write(name, data.ToArray());
        return drawing;
    }

    /// <summary>Throws if the text is not a valid drawing. This is faster than a full conversion.</summary>
    /// <exception cref="Exception">The text is not a drawing.</exception>
    public static void ThrowIfInvalid(string svg)
    {
        using var reader = XmlReader.Create(new StringReader(svg));
        reader.MoveToContent();
        if (reader.LocalName != "svg" || ViewAttributeParser.ParseNumbers(reader.GetAttribute("viewBox") ?? "").Length != 4)
            throw new InvalidDataException("The file is not an SVG with a viewBox");
        while (reader.Read()) { }
    }

    /// <summary>
    /// Returns an SVG document that contains only the given elements and the definitions that they use. Hidden elements become visible.
    /// </summary>
    public static string ExtractElements(XElement root, IEnumerable<XElement> elements)
    {
        var copies = elements.Select(element => CopyElementWithAncestors(element, root)).ToList();
        var definitions = new XElement(root.Name.Namespace + "defs", FindUsedDefinitions(copies, root));
        return new XElement(root.Name, root.Attributes(), definitions, copies).ToString(SaveOptions.DisableFormatting);
    }

    private static SKPicture CreateCroppedDrawing(string svg)
    {
        using var uncropped = CreateDrawing(svg);
        return CropToVisibleArea(uncropped);
    }

    private static SKPicture CreateDrawing(string svg)
    {
        using var recorder = new SKPictureRecorder();
        lock (SvgReaderLock)
        {
            using var reader = new SKSvg();
            var drawing = reader.FromSvg(svg) ?? throw new InvalidDataException("The SVG draws nothing");
            // The recorded area is larger than the bounds of the SVG, because parts of a figure may reach far outside them.
            var frame = drawing.CullRect;
            var areaWithOverhangingParts = SKRect.Inflate(frame, frame.Width, 2 * frame.Height);
            var canvas = recorder.BeginRecording(areaWithOverhangingParts, useRTree: true);
            drawing.Playback(canvas);
        }
        return recorder.EndRecording();
    }

    private static SKPicture CropToVisibleArea(SKPicture drawing)
    {
        using var recorder = new SKPictureRecorder();
        recorder.BeginRecording(FindVisibleArea(drawing)).DrawPicture(drawing);
        return recorder.EndRecording();
    }

    private static XElement CopyElementWithAncestors(XElement element, XElement root)
    {
        var copy = new XElement(element);
        copy.SetAttributeValue("display", null);
        foreach (var ancestor in element.Ancestors().Where(ancestor => ancestor != root))
        {
            var attributes = ancestor.Attributes().Where(attribute => attribute.Name != "display");
            copy = new XElement(ancestor.Name, attributes, copy);
        }
        return copy;
    }

    /// <summary>Returns the definitions that the elements use, directly or through other definitions.</summary>
    private static List<XElement> FindUsedDefinitions(List<XElement> elements, XElement root)
    {
        var definitionsById = root.Descendants(root.Name.Namespace + "defs")
            .Elements()
            .ToLookup(definition => (string?)definition.Attribute("id"));
        var used = new List<XElement>();
        var elementsToCheck = new Queue<XElement>(elements);
        while (elementsToCheck.TryDequeue(out var element))
        {
            var newDefinitions = FindReferencedIds(element).SelectMany(id => definitionsById[id]).Except(used).ToList();
            used.AddRange(newDefinitions);
            newDefinitions.ForEach(elementsToCheck.Enqueue);
        }
        return used;
    }

    private static IEnumerable<string> FindReferencedIds(XElement element) =>
        element
            .DescendantsAndSelf()
            .Attributes()
            .Select(attribute => IdReferencePattern().Match(attribute.Value))
            .Where(reference => reference.Success)
            .Select(reference => reference.Groups[1].Value);

    /// <summary>
    /// Draws a small copy and returns the area that has any color, with a margin. The bounds of the recording would be too large, because
    /// they include the clipped parts of shapes.
    /// </summary>
    private static SKRect FindVisibleArea(SKPicture drawing)
    {
        const int MaxCopySide = 256,
            Margin = 3;
        var all = drawing.CullRect;
        var scale = MathF.Min(1, MaxCopySide / MathF.Max(all.Width, all.Height));
        using var copy = DrawScaledCopy(drawing, scale);
        var visiblePixels = FindVisiblePixelBounds(copy);
        var visibleArea = new SKRect(
            visiblePixels.Left / scale,
            visiblePixels.Top / scale,
            visiblePixels.Right / scale,
            visiblePixels.Bottom / scale
        );
        visibleArea.Offset(all.Left, all.Top);
        var sizeOfCopiedPixel = 1 / scale;
        return SKRect.Inflate(visibleArea, Margin + sizeOfCopiedPixel, Margin + sizeOfCopiedPixel);
    }

    private static SKBitmap DrawScaledCopy(SKPicture drawing, float scale)
    {
        var area = drawing.CullRect;
        var copy = new SKBitmap((int)MathF.Ceiling(area.Width * scale) + 1, (int)MathF.Ceiling(area.Height * scale) + 1);
        using var canvas = new SKCanvas(copy);
        canvas.Clear();
        canvas.Scale(scale);
        canvas.Translate(-area.Left, -area.Top);
        canvas.DrawPicture(drawing);
        return copy;
    }

    private static SKRectI FindVisiblePixelBounds(SKBitmap bitmap)
    {
        const int AlphaByte = 3;
        var (left, top, right, bottom) = (bitmap.Width, bitmap.Height, 0, 0);
        var pixels = bitmap.GetPixelSpan();
        for (var y = 0; y < bitmap.Height; y++)
        for (var x = 0; x < bitmap.Width; x++)
        {
            var pixelIndex = y * bitmap.Width + x;
            if (pixels[pixelIndex * bitmap.BytesPerPixel + AlphaByte] == 0)
                continue;
            left = Math.Min(left, x);
            top = Math.Min(top, y);
            right = Math.Max(right, x + 1);
            bottom = Math.Max(bottom, y + 1);
        }
        var isEmpty = right == 0;
        return isEmpty ? SKRectI.Empty : new SKRectI(left, top, right, bottom);
    }

    [GeneratedRegex(@"^(?:url\()?#([^)]+)")]
    private static partial Regex IdReferencePattern();
}
