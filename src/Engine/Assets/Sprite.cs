using System.Collections.Concurrent;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;

namespace Engine;

/// <summary>A picture from <c>art/</c>, found by name. It is rasterized when it is first drawn.</summary>
public sealed partial class Sprite
{
    private const int MaxPngPixelsPerSide = 4096;

    internal const string PlaceholderName = "gift";

    private static readonly ConcurrentDictionary<string, Sprite> SpritesByName = new();

    private Sprite? _pressedSprite;

    private Sprite(string name, Vector2 points, Func<string>? svg, bool cropped = false) =>
        (Name, SizeInPoints, _readSvg, _isCropped) = (name, points, svg, cropped);

    public string Name { get; }

    /// <summary>The original size, in screen units.</summary>
    public Vector2 Size => SizeInPoints * Screen.ScreenUnitsPerPoint;

    internal Vector2 SizeInPoints { get; }

    /// <summary>The PNG file of a figure's snapshot, or null. With it, <see cref="ToPng"/> need not encode the picture again.</summary>
    internal byte[]? PngBytes { private get; set; }

    internal EdgeDistances? SliceEdges { get; private init; }
    internal EdgeDistances Margin { get; private init; }

    /// <summary>The height at which the corners and edges of a stretchable picture, such as a button, have their original size.</summary>
    internal float? PictureHeightForUnscaledCorners { get; private init; }

    /// <summary>The picture of a pressed button, with its group "face" moved down.</summary>
    internal Sprite PressedSprite => _pressedSprite ??= CreatePressedSprite();

    /// <summary>
    /// Returns the picture with the given name: "coin" is <c>art/ui/coin.svg</c>, "items/11_1" is <c>art/items/11_1.svg</c>, and
    /// "chest-open#lid" is the group "lid" of a file.
    /// </summary>
    /// <remarks>
    /// A name without a file returns a placeholder, so that unfinished art never stops the game. The content check reports such names.
    /// </remarks>
    public static Sprite Get(string name) => SpritesByName.GetOrAdd(name, CreateFromFile);

    public static bool Exists(string name) => FindSvgFilePath(name) is not null;

    /// <summary>Returns null if the bytes are not a picture, or if the picture is so large that decoding it would stall the game.</summary>
    public static Sprite? CreateFromPng(byte[] bytes)
    {
        using var data = SKData.CreateCopy(bytes);
        using (var header = SKCodec.Create(data))
            if (header is null || Math.Max(header.Info.Width, header.Info.Height) > MaxPngPixelsPerSide)
                return null;
        var image = SKImage.FromEncodedData(data)?.ToRasterImage(true);
        return image is null ? null : CreateFromImage(image);
    }

    /// <summary>True in a published game, which contains a cache of its drawings.</summary>
    public static bool IsDrawingCacheBuiltIntoGame => CacheFiles.HasBuiltInArchive;

    public static void PreloadInBackground(params string[] folders)
    {
        // Tests that control the clock need no preloading, because a stall does not matter there.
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

    public byte[] ToPng() => PngBytes ?? GetImage(Screen.ScreenUnitsPerPoint).EncodePng();

    public override string ToString() => Name;

    internal static Sprite CreateFromImage(SKImage image) =>
        new("", new Vector2(image.Width, image.Height) / Screen.ScreenUnitsPerPoint, svg: null)
        {
            _image = image,
            _imagePixelsPerPoint = Screen.ScreenUnitsPerPoint,
        };

    /// <summary>Creates a sprite whose image another thread may still be making.</summary>
    internal static Sprite CreateFromImage(int width, int height, Lazy<SKImage> pendingImage) =>
        new("", new Vector2(width, height) / Screen.ScreenUnitsPerPoint, svg: null)
        {
            _pendingImage = pendingImage,
            _imagePixelsPerPoint = Screen.ScreenUnitsPerPoint,
        };

    /// <summary>Creates the sprite for a part of a figure. Its image covers only the area in which the part draws something.</summary>
    internal static Sprite CreateCroppedFromSvg(string name, Func<string> readSvg) => new(name, Vector2.Zero, readSvg, cropped: true);

    internal static string? FindSvgFilePath(string name)
    {
        var file = GetSvgFileName(name);
        var pathInPack = ContentPacks.FindDiskPath(ContentPacks.ArtFolderPrefix + file);
        if (pathInPack is not null)
            return pathInPack;
        var isInArtFolder = !file.Contains("..") && !Path.IsPathRooted(file);
        if (!isInArtFolder || !Assets.IsBuiltInFile(ContentPacks.ArtFolderPrefix + file))
            return null;
        var path = Path.Combine(Assets.ArtFolder, file);
        return File.Exists(path) ? path : null;
    }

    /// <summary>
    /// Removes the sprites of added or removed files from the cache, so that they are loaded again. Nodes that already show such a sprite
    /// keep it.
    /// </summary>
    internal static void RemoveFromCache(HashSet<string> paths)
    {
        foreach (var name in SpritesByName.Keys.Where(name => paths.Contains(ContentPacks.ArtFolderPrefix + GetSvgFileName(name))))
            SpritesByName.TryRemove(name, out _);
    }

    internal static string GetSvgFileName(string name)
    {
        var file = name.Split('#')[0];
        return $"{(file.Contains('/') ? "" : "ui/")}{file}.svg";
    }

    private static Sprite CreateFromFile(string name)
    {
        var path = FindSvgFilePath(name);
        if (path is null)
        {
            var placeholderPath = FindSvgFilePath(PlaceholderName)!;
            return CreateFromSvg(name, placeholderPath, () => File.ReadAllText(placeholderPath));
        }
        var elementName = name.Split('#') is [_, var nameAfterHash] ? nameAfterHash : null;
        return CreateFromSvg(name, path, () => elementName is null ? File.ReadAllText(path) : ReadSvgElement(path, elementName));
    }

    private static string ReadSvgElement(string path, string elementId)
    {
        var root = XElement.Load(path);
        return SvgCache.ExtractElements(root, root.Descendants().Where(element => (string?)element.Attribute("id") == elementId));
    }

    private static Sprite CreateFromSvg(string name, string path, Func<string> readSvg)
    {
        using var header = XmlReader.Create(path);
        header.MoveToContent();
        var viewBox = ViewAttributeParser.ParseNumbers(
            header.GetAttribute("viewBox") ?? throw new InvalidDataException($"{path} has no viewBox")
        );
        var size = new Vector2(ReadNumber("width") ?? viewBox[2], ReadNumber("height") ?? viewBox[3]);
        return new Sprite(name, size, readSvg)
        {
            SliceEdges = ReadEdges("data-slice"),
            Margin = ReadEdges("data-margin") ?? default,
            PictureHeightForUnscaledCorners = ReadNumber("data-height"),
            _shadowSize = ReadNumber("data-shadow") ?? 0,
            _hasNoSharpEdges = header.GetAttribute("data-soft") is not null,
        };

        float? ReadNumber(string attribute) =>
            header.GetAttribute(attribute) is { } text ? ViewAttributeParser.ParseNumbers(text)[0] : null;
        EdgeDistances? ReadEdges(string attribute) =>
            header.GetAttribute(attribute) is { } text ? ViewAttributeParser.ParseEdges(text) : null;
    }

    private Sprite CreatePressedSprite()
    {
        var path = FindSvgFilePath(Name);
        var pressedSvg = path is null ? null : CreatePressedSvg(File.ReadAllText(path));
        return pressedSvg is null ? this : CreateFromSvg(Name, path!, () => pressedSvg);
    }

    private static string? CreatePressedSvg(string svg) =>
        svg.Contains("<g id=\"face\">") ? svg.Replace("<g id=\"face\">", "<g id=\"face\" transform=\"translate(0,3)\">") : null;
}
