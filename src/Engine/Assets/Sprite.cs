using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;

namespace Engine;

/// <summary>A picture of <c>art/</c>, by name. Its pixels are made when it is first drawn, as fine as it is needed.</summary>
public sealed partial class Sprite
{
    private const int MaxPngSide = 4096;

    internal const string PlaceholderName = "gift";

    private static readonly ConcurrentDictionary<string, Sprite> SpritesByName = new();

    private static readonly ConcurrentDictionary<string, byte[]> FigureSnapshotsByFile = new();

    private Sprite? _pressedSprite;

    // Of a photograph, which is written to the player's files, too.
    private byte[]? _pngBytes;

    private Sprite(string name, Vector2 points, Func<string>? svg, bool cropped = false) =>
        (Name, SizeInPoints, _readSvg, _isCropped) = (name, points, svg, cropped);

    public string Name { get; }

    /// <summary>As drawn, in screen units.</summary>
    public Vector2 Size => SizeInPoints * Screen.UnitsPerPoint;

    internal Vector2 SizeInPoints { get; }
    internal Edges? SliceEdges { get; private init; }
    internal Edges Margin { get; private init; }

    /// <summary>Slices of buttons and pills grow with the height, from the one that they were drawn for.</summary>
    internal float? SliceReferenceHeight { get; private init; }

    /// <summary>With the group "face" sunk onto the lip, for art that has one.</summary>
    internal Sprite PressedSprite => _pressedSprite ??= CreatePressedSprite();

    /// <summary>"coin" is <c>art/ui/coin.svg</c>, "items/11_1" is <c>art/items/11_1.svg</c>; "chest-open#lid" is one group of a file.</summary>
    /// <remarks>A name without a file gives a stand-in, so that unfinished art never stops the game; the content check finds those.</remarks>
    public static Sprite Get(string name) => SpritesByName.GetOrAdd(name, CreateFromFile);

    public static bool Exists(string name) => FindPath(name) is not null;

    /// <summary>Null for bytes that are no picture, or one so large that reading it would stall the game.</summary>
    public static Sprite? CreateFromPng(byte[] bytes)
    {
        using var data = SKData.CreateCopy(bytes);
        using (var header = SKCodec.Create(data))
            if (header is null || Math.Max(header.Info.Width, header.Info.Height) > MaxPngSide)
                return null;
        var image = SKImage.FromEncodedData(data)?.ToRasterImage(true);
        return image is null ? null : CreateFromImage(image);
    }

    /// <summary>
    /// A photograph of a figure that does not change. Taking one takes long, so it is kept for the next start, as long as the same version
    /// draws it. Scripts and tests take their own, once in a process: they are to show what the code of this very build draws.
    /// </summary>
    /// <param name="name">Tells all that the photograph depends on besides the figure.</param>
    public static Sprite GetFigureSnapshot(FigureData figure, string name, Func<Sprite> takeSnapshot)
    {
        var file = $"photographs-{App.Version}/" + CacheFiles.GetHashName($"{figure.Fingerprint} {name}");
        if (App.UsesVirtualTime && CacheFiles.RecordedFiles is null)
        {
            var sharedPng = FigureSnapshotsByFile.GetOrAdd(file, _ => takeSnapshot().ToPng());
            return CreateSnapshot(sharedPng)!;
        }
        if (!App.UsesVirtualTime)
        {
            var cachedPng = CacheFiles.Read(file);
            var cachedSnapshot = cachedPng is null ? null : CreateSnapshot(cachedPng);
            if (cachedSnapshot is not null)
                return cachedSnapshot;
        }
        var png = takeSnapshot().ToPng();
        CacheFiles.Write(file, png);
        return CreateSnapshot(png)!;

        static Sprite? CreateSnapshot(byte[] png)
        {
            var snapshot = CreateFromPng(png);
            snapshot?._pngBytes = png;
            return snapshot;
        }
    }

    /// <summary>In a published game: what has been made of their SVG comes along, and is read in a fraction of a millisecond.</summary>
    public static bool HasBuiltInDrawingCache => CacheFiles.HasBuiltInArchive;

    /// <summary>Reads all art on another thread, so that nothing stalls when it is first shown.</summary>
    public static void PreloadInBackground(params string[] folders)
    {
        // In virtual time nobody sees a stall.
        if (!App.UsesVirtualTime)
            Task.Run(() => Preload(folders));
    }

    internal static void Preload(params string[] folders)
    {
        foreach (var folder in folders)
        {
            var path = Path.Combine(Assets.ArtFolder, folder);
            if (!Directory.Exists(path))
                continue;
            var namePrefix = folder == "ui" ? "" : folder + "/";
            foreach (var file in Directory.EnumerateFiles(path, "*.svg"))
                _ = Get(namePrefix + Path.GetFileNameWithoutExtension(file)).Drawing;
        }
    }

    public byte[] ToPng() => _pngBytes ?? GetImage(Screen.UnitsPerPoint).EncodePng();

    public override string ToString() => Name;

    internal static Sprite CreateFromImage(SKImage image) =>
        new("", new Vector2(image.Width, image.Height) / Screen.UnitsPerPoint, svg: null)
        {
            _image = image,
            _pixelsPerPoint = Screen.UnitsPerPoint,
        };

    /// <summary>Another thread may be making it. Whoever needs it sooner waits, or makes it himself.</summary>
    internal static Sprite CreateFromImage(int width, int height, Lazy<SKImage> pendingImage) =>
        new("", new Vector2(width, height) / Screen.UnitsPerPoint, svg: null)
        {
            _pendingImage = pendingImage,
            _pixelsPerPoint = Screen.UnitsPerPoint,
        };

    /// <summary>A part of a figure: only as large as what it draws.</summary>
    internal static Sprite CreateCropped(string name, Func<string> svg) => new(name, Vector2.Zero, svg, cropped: true);

    internal static string? FindPath(string name)
    {
        var file = GetFileName(name);
        var pathInPack = Packs.FindPath(Packs.ArtPrefix + file);
        if (pathInPack is not null)
            return pathInPack;
        var isInArtFolder = !file.Contains("..") && !Path.IsPathRooted(file);
        if (!isInArtFolder || !Assets.IsBuiltIn(Packs.ArtPrefix + file))
            return null;
        var path = Path.Combine(Assets.ArtFolder, file);
        return File.Exists(path) ? path : null;
    }

    /// <summary>Pictures of files that have come or gone are made anew when they are next asked for; those on screen stay.</summary>
    internal static void RemoveFromCache(HashSet<string> paths)
    {
        foreach (var name in SpritesByName.Keys.Where(name => paths.Contains(Packs.ArtPrefix + GetFileName(name))))
            SpritesByName.TryRemove(name, out _);
    }

    internal static string GetFileName(string name)
    {
        var file = name.Split('#')[0];
        return $"{(file.Contains('/') ? "" : "ui/")}{file}.svg";
    }

    private static Sprite CreateFromFile(string name)
    {
        var path = FindPath(name);
        if (path is null)
        {
            var placeholderPath = FindPath(PlaceholderName)!;
            return CreateFromSvg(name, placeholderPath, () => File.ReadAllText(placeholderPath));
        }
        var nameParts = name.Split('#');
        if (nameParts.Length != 2)
            return CreateFromSvg(name, path, () => File.ReadAllText(path));
        return CreateFromSvg(name, path, () => ReadElements(path, nameParts[1]));
    }

    private static string ReadElements(string path, string id)
    {
        var root = XElement.Load(path);
        return SvgCache.ExtractElements(root, root.Descendants().Where(element => (string?)element.Attribute("id") == id));
    }

    private static Sprite CreateFromSvg(string name, string path, Func<string> readSvg)
    {
        using var header = XmlReader.Create(path);
        header.MoveToContent();
        var viewBox = ViewValues.ParseNumbers(header.GetAttribute("viewBox") ?? throw new InvalidDataException($"{path} has no viewBox"));
        var size = new Vector2(ReadNumber("width") ?? viewBox[2], ReadNumber("height") ?? viewBox[3]);
        return new Sprite(name, size, readSvg)
        {
            SliceEdges = ReadEdges("data-slice"),
            Margin = ReadEdges("data-margin") ?? default,
            SliceReferenceHeight = ReadNumber("data-height"),
            _shadowSize = ReadNumber("data-shadow") ?? 0,
            _isBlurry = header.GetAttribute("data-soft") is not null,
        };

        float? ReadNumber(string attribute) => header.GetAttribute(attribute) is { } text ? ViewValues.ParseNumbers(text)[0] : null;
        Edges? ReadEdges(string attribute) => header.GetAttribute(attribute) is { } text ? ViewValues.ToEdges(text) : null;
    }

    private Sprite CreatePressedSprite()
    {
        var path = FindPath(Name);
        var pressedSvg = path is null ? null : CreatePressedSvg(File.ReadAllText(path));
        return pressedSvg is null ? this : CreateFromSvg(Name, path!, () => pressedSvg);
    }

    private static string? CreatePressedSvg(string svg) =>
        svg.Contains("<g id=\"face\">") ? svg.Replace("<g id=\"face\">", "<g id=\"face\" transform=\"translate(0,3)\">") : null;
}
