using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;

namespace Engine;

/// <summary>A picture of <c>art/</c>, by name. Its pixels are made when it is first drawn, as fine as it is needed.</summary>
public sealed partial class Sprite
{
    private const int LargestSide = 4096;

    internal const string StandIn = "gift";

    private static readonly ConcurrentDictionary<string, Sprite> Known = new();

    private static readonly ConcurrentDictionary<string, byte[]> TakenHere = new();

    private Sprite? _pressed;

    // Of a photograph, which is written to the player's files, too.
    private byte[]? _png;

    private Sprite(string name, Vector2 points, Func<string>? svg, bool cropped = false) =>
        (Name, Points, _svg, _cropped) = (name, points, svg, cropped);

    public string Name { get; }

    /// <summary>As drawn, in screen units.</summary>
    public Vector2 Size => Points * Screen.UnitsPerPoint;

    internal Vector2 Points { get; }
    internal Edges? Slice { get; private init; }
    internal Edges Margin { get; private init; }

    /// <summary>Slices of buttons and pills grow with the height, from the one that they were drawn for.</summary>
    internal float? DrawnForHeight { get; private init; }

    /// <summary>With the group "face" sunk onto the lip, for art that has one.</summary>
    internal Sprite Pressed =>
        _pressed ??= PathOf(Name) is { } path && Sunk(File.ReadAllText(path)) is { } sunk ? Describe(Name, path, () => sunk) : this;

    /// <summary>"coin" is <c>art/ui/coin.svg</c>, "items/11_1" is <c>art/items/11_1.svg</c>; "chest-open#lid" is one group of a file.</summary>
    /// <remarks>A name without a file gives a stand-in, so that unfinished art never stops the game; the content check finds those.</remarks>
    public static Sprite Get(string name) => Known.GetOrAdd(name, static name =>
        {
            var path = PathOf(name);
            if (path is null || name.Split('#') is not [_, var id])
            {
                path ??= PathOf(StandIn)!;
                return Describe(name, path, () => File.ReadAllText(path));
            }
            return Describe(name, path, () =>
            {
                var root = XElement.Load(path);
                return SvgCache.Excerpt(root, root.Descendants().Where(element => (string?)element.Attribute("id") == id));
            });
        });

    public static bool Exists(string name) => PathOf(name) is not null;

    /// <summary>Null for bytes that are no picture, or one so large that reading it would stall the game.</summary>
    public static Sprite? FromPng(byte[] bytes)
    {
        using var data = SKData.CreateCopy(bytes);
        using (var header = SKCodec.Create(data))
            if (header is null || Math.Max(header.Info.Width, header.Info.Height) > LargestSide)
                return null;
        return SKImage.FromEncodedData(data)?.ToRasterImage(true) is { } image ? FromImage(image) : null;
    }

    /// <summary>
    /// A photograph of a figure that does not change. Taking one takes long, so it is kept for the next start, as long as the same version
    /// draws it. Scripts and tests take their own, once in a process: they are to show what the code of this very build draws.
    /// </summary>
    /// <param name="name">Tells all that the photograph depends on besides the figure.</param>
    public static Sprite Photograph(FigureData figure, string name, Func<Sprite> take)
    {
        var file = $"photographs-{App.Version}/" + CacheFiles.NameOf($"{figure.Fingerprint} {name}");
        if (App.IsVirtual && CacheFiles.Used is null)
            return Develop(TakenHere.GetOrAdd(file, _ => take().ToPng()))!;
        if (!App.IsVirtual && CacheFiles.Read(file) is { } bytes && Develop(bytes) is { } kept)
            return kept;
        var png = take().ToPng();
        CacheFiles.Write(file, png);
        return Develop(png)!;

        static Sprite? Develop(byte[] png)
        {
            var photograph = FromPng(png);
            photograph?._png = png;
            return photograph;
        }
    }

    /// <summary>In a published game: what has been made of their SVG comes along, and is read in a fraction of a millisecond.</summary>
    public static bool AreDrawn => CacheFiles.HasShipped;

    /// <summary>Reads all art on another thread, so that nothing stalls when it is first shown.</summary>
    public static void WarmUp(params string[] folders)
    {
        // In virtual time nobody sees a stall.
        if (!App.IsVirtual)
            Task.Run(() => Read(folders));
    }

    internal static void Read(params string[] folders)
    {
        foreach (var folder in folders.Where(folder => Directory.Exists(Path.Combine(Assets.ArtFolder, folder))))
        foreach (var path in Directory.EnumerateFiles(Path.Combine(Assets.ArtFolder, folder), "*.svg"))
            _ = Get((folder == "ui" ? "" : folder + "/") + Path.GetFileNameWithoutExtension(path)).Drawing;
    }

    public byte[] ToPng() => _png ?? Image(Screen.UnitsPerPoint).ToPng();

    public override string ToString() => Name;

    internal static Sprite FromImage(SKImage image) =>
        new("", new Vector2(image.Width, image.Height) / Screen.UnitsPerPoint, svg: null)
        {
            _image = image,
            _pixelsPerPoint = Screen.UnitsPerPoint,
        };

    /// <summary>Another thread may be making it. Whoever needs it sooner waits, or makes it himself.</summary>
    internal static Sprite FromImage(int width, int height, Lazy<SKImage> coming) =>
        new("", new Vector2(width, height) / Screen.UnitsPerPoint, svg: null) { _coming = coming, _pixelsPerPoint = Screen.UnitsPerPoint };

    /// <summary>A part of a figure: only as large as what it draws.</summary>
    internal static Sprite Cropped(string name, Func<string> svg) => new(name, Vector2.Zero, svg, cropped: true);

    internal static string? PathOf(string name)
    {
        var file = FileOf(name);
        if (Packs.Find(Packs.ArtPrefix + file) is { } packed)
            return packed;
        var path = Path.Combine(Assets.ArtFolder, file);
        return !file.Contains("..") && !Path.IsPathRooted(file) && Assets.Ships(Packs.ArtPrefix + file) && File.Exists(path) ? path : null;
    }

    /// <summary>Pictures of files that have come or gone are made anew when they are next asked for; those on screen stay.</summary>
    internal static void Forget(HashSet<string> paths)
    {
        foreach (var name in Known.Keys.Where(name => paths.Contains(Packs.ArtPrefix + FileOf(name))))
            Known.TryRemove(name, out _);
    }

    internal static string FileOf(string name)
    {
        var file = name.Split('#')[0];
        return $"{(file.Contains('/') ? "" : "ui/")}{file}.svg";
    }

    private static Sprite Describe(string name, string path, Func<string> svg)
    {
        using var header = XmlReader.Create(path);
        header.MoveToContent();
        var box = ViewValues.Numbers(header.GetAttribute("viewBox") ?? throw new InvalidDataException($"{path} has no viewBox"));
        float? Number(string attribute) => header.GetAttribute(attribute) is { } text ? ViewValues.Numbers(text)[0] : null;
        Edges? Sides(string attribute) => header.GetAttribute(attribute) is { } text ? ViewValues.ToEdges(text) : null;
        return new Sprite(name, new Vector2(Number("width") ?? box[2], Number("height") ?? box[3]), svg)
        {
            Slice = Sides("data-slice"),
            Margin = Sides("data-margin") ?? default,
            DrawnForHeight = Number("data-height"),
            _shadow = Number("data-shadow") ?? 0,
            _isSoft = header.GetAttribute("data-soft") is not null,
        };
    }

    private static string? Sunk(string svg) =>
        svg.Contains("<g id=\"face\">") ? svg.Replace("<g id=\"face\">", "<g id=\"face\" transform=\"translate(0,3)\">") : null;
}
