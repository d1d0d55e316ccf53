/*
 * Records SVG text as a picture, taken from the disk cache if a file for its hash can be read, and
 * otherwise parsed and then kept there. Excerpt builds a smaller SVG text from chosen elements of
 * a document, which can be recorded on its own. Parsing runs under one lock, while cache files are
 * read and written outside it.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>Turns SVG into recorded drawing. Reading SVG is slow, so each recording is kept in the user's cache under its text's hash.</summary>
internal static partial class Drawings
{
    private static readonly Lock Reader = new();

    /// <summary>
    /// The folder name contains a Skia version, because another version may not read the same
    /// serialized pictures.
    /// </summary>
    private static readonly string CacheFolder = Path.Combine(UserFolders.Cache, $"drawings-{SkiaSharpVersion.NativeMinimum}");

    /// <summary>The recording's cull rectangle is as tight as what was drawn.</summary>
    public static SKPicture Record(string svg)
    {
        var path = Path.Combine(CacheFolder, Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(svg))));
        if (File.Exists(path) && SKPicture.Deserialize(File.ReadAllBytes(path)) is { } kept)
            return kept;

        using var recorder = new SKPictureRecorder();
        lock (Reader)
        {
            using var reader = new SKSvg();
            var whole = reader.FromSvg(svg) ?? throw new InvalidDataException("The SVG draws nothing");
            // The bounds grow by the full width and height on each side, so 100 x 50 becomes 300 x
            // 150 and drawing beyond the cull rectangle is kept. The R-tree lets the finished
            // picture shrink to what was drawn.
            whole.Playback(
                recorder.BeginRecording(SKRect.Inflate(whole.CullRect, whole.CullRect.Width, whole.CullRect.Height), useRTree: true)
            );
        }
        var picture = recorder.EndRecording();
        Keep(picture, path);
        return picture;
    }

    /// <summary>A document with only some elements of another, shown even if hidden there, and the definitions that they use.</summary>
    public static string Excerpt(XElement root, IEnumerable<XElement> elements)
    {
        var copies = elements
            .Select(element =>
            {
                var copy = new XElement(element);
                copy.SetAttributeValue("display", null);
                // Ancestors come nearest first, so each wraps the copy in a shell with its
                // attributes, such as a transform, but without its other children.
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
        // Definitions can use further definitions, so each one found is searched too; skipping
        // those already used ends cycles.
        while (open.TryDequeue(out var element))
            foreach (var attribute in element.DescendantsAndSelf().Attributes())
                if (Reference().Match(attribute.Value) is { Success: true } reference)
                    foreach (var definition in known[reference.Groups[1].Value].Except(used).ToList())
                    {
                        used.Add(definition);
                        open.Enqueue(definition);
                    }
        return new XElement(root.Name, root.Attributes(), new XElement(root.Name.Namespace + "defs", used), copies).ToString(
            SaveOptions.DisableFormatting
        );
    }

    private static void Keep(SKPicture picture, string path)
    {
        try
        {
            Directory.CreateDirectory(CacheFolder);
            // The process and thread ids keep writers apart, and the move puts only a completely
            // written file under the final name.
            var draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
            using var data = picture.Serialize();
            File.WriteAllBytes(draft, data.ToArray());
            File.Move(draft, path, overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Without a cache the next start is merely slower.
        }
    }

    /// <summary>
    /// Captures "a" from both "url(#a)" and a plain "#a"; a color like "#fff" matches too, but adds
    /// nothing unless a definition has that id.
    /// </summary>
    [GeneratedRegex(@"^(?:url\()?#([^)]+)")]
    private static partial Regex Reference();
}
