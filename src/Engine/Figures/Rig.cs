/*
 * Turns an SVG drawing into a list of bones and a list of pieces in painting order, and keeps one
 * rig per art name. Load answers from the cache or runs the constructor, which reads the file,
 * merges the included ones, and only then walks the tree with AddPieces. The tree stays in use
 * afterwards, because each piece cuts its SVG text out of it on demand. Piece turns that text into
 * sprites, one for each combination of dyes that touch it.
 */
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// The parts of a drawing. Each group below the SVG's root is a bone that turns about <c>data-pivot</c> and is carried by
/// <c>data-parent</c>; groups named "slot--variant" are alternatives, of which one is shown. The files that the root names in
/// <c>data-include</c> bring more variants.
/// </summary>
internal sealed class Rig
{
    public const string RootBone = "figure";

    private static readonly Dictionary<string, Rig> RigsByArt = [];

    private readonly XElement _svg;
    /// <summary>
    /// ReadSvg adds each path, the main file first. Fingerprint joins the texts of them all, so a
    /// change in an included file counts too.
    /// </summary>
    private readonly List<string> _filePaths = [];

    /// <exception cref="Exception">The drawing is missing, or none of a figure.</exception>
    internal Rig(string art)
    {
        _svg = ReadSvg(art);
        // The included parts must be in the tree before AddPieces runs. A data-include inside an
        // included file is not followed.
        foreach (var more in ((string?)_svg.Attribute("data-include"))?.Split(' ') ?? [])
            AddVariantsFrom(more);
        var box = ViewValues.ParseNumbers((string)_svg.Attribute("viewBox")!);
        ViewBox = new Rect(box[0], box[1], box[2], box[3]);

        // Parts are recorded in the drawing's own numbers, whatever size the file asks to be shown at.
        _svg.SetAttributeValue("width", box[2]);
        _svg.SetAttributeValue("height", box[3]);
        // The root bone must come first: AddPieces starts with index 0, and AddBone takes its
        // pivot as the default. A view box of "0 0 100 200" puts it at (50, 200), the middle of
        // the bottom edge.
        Bones.Add(new Bone(RootBone, new Vector2(ViewBox.Center.X, ViewBox.Max.Y), Parent: null));
        AddPieces(_svg, 0);
    }

    /// <summary>Another one as soon as anything in the files has changed.</summary>
    public string Fingerprint => field ??= CacheFiles.GetHashName(string.Concat(_filePaths.Select(File.ReadAllText)));

    /// <summary>The SVG's view box; y points down.</summary>
    public Rect ViewBox { get; }
    public List<Bone> Bones { get; } = [];

    /// <summary>In the order of painting.</summary>
    public List<Piece> Pieces { get; } = [];

    /// <remarks>As with any picture, unfinished art never stops the game; the content check finds it.</remarks>
    public static Rig Load(string art)
    {
        // Loading the placeholder calls Load again inside this lock, which works because a thread
        // may re-enter its own lock. A failed art is stored with the placeholder's rig under its
        // own name, so it isn't tried again until it is removed from the cache.
        lock (RigsByArt)
            return RigsByArt.TryGetValue(art, out var rig) ? rig : RigsByArt[art] = LoadOrPlaceholder(art);
    }

    public int FindBoneIndex(string? name)
    {
        for (var i = 0; i < Bones.Count; i++)
            if (Bones[i].Name == name)
                return i;
        return -1;
    }

    internal static void RemoveFromCache(HashSet<string> paths)
    {
        foreach (var art in RigsByArt.Keys.Where(art => paths.Contains(Packs.ArtPrefix + Sprite.GetFileName(art))))
            RigsByArt.Remove(art);
    }

    private static Rig LoadOrPlaceholder(string art)
    {
        try
        {
            // The filter below lets a failure of the placeholder itself through; catching it would
            // call Load for the placeholder without end.
            return new Rig(art);
        }
        catch (Exception failure) when (art != Sprite.PlaceholderName)
        {
            Log.Warning($"The figure {art} cannot be loaded: {failure.Message}");
            return Load(Sprite.PlaceholderName);
        }
    }

    private static string GetId(XElement element) => (string?)element.Attribute("id") ?? "";

    private static bool IsVariant(XElement element) => GetId(element).Contains("--");

    private static bool HasSeparateParts(XElement element) =>
        element.Descendants().Any(inner => IsVariant(inner) || inner.Attribute("data-pivot") is not null);

    private void AddPieces(XElement group, int bone)
    {
        // Collects neighbors that need no piece of their own. They are flushed before each
        // separate element to keep the painting order: two paths, a group "arm" and another path
        // become three pieces.
        var plain = new List<XElement>();
        foreach (var element in group.Elements().Where(element => element.Name.LocalName is not ("defs" or "title")))
        {
            // Directly below the root an id is enough to make a bone; deeper down the element
            // needs a data-pivot as well.
            var isBone = !IsVariant(element) && GetId(element) != "" && (group == _svg || element.Attribute("data-pivot") is not null);
            if (!isBone && !IsVariant(element) && !HasSeparateParts(element))
            {
                plain.Add(element);
                continue;
            }
            if (plain.Count > 0)
                AddPiece([.. plain], bone);
            plain.Clear();

            var own = isBone ? AddBone(element, bone) : bone;
            // Variants in the root share the bone of their slot: "hat--a" adds the bone "hat" and
            // "hat--b" finds it, so the pivot of the first one counts. Deeper variants stay on the
            // bone of their group.
            if (IsVariant(element) && group == _svg)
                own = FindBoneIndex(GetId(element).Split("--")[0]) is >= 0 and var known ? known : AddBone(element, bone);
            // A variant is drawn whole, even if it has pivots or variants inside.
            if (!IsVariant(element) && HasSeparateParts(element))
                AddPieces(element, own);
            else
                AddPiece([element], own);
        }
        if (plain.Count > 0)
            AddPiece([.. plain], bone);
    }

    private int AddBone(XElement element, int parentIndex)
    {
        var pivot = element.Attribute("data-pivot") is { } given ? ViewValues.ToVector(given.Value) : Bones[0].Pivot;
        // The parent is stored by name and not looked up here, so data-parent may name a bone that
        // is added later.
        Bones.Add(new Bone(GetId(element).Split("--")[0], pivot, (string?)element.Attribute("data-parent") ?? Bones[parentIndex].Name));
        return Bones.Count - 1;
    }

    private void AddPiece(XElement[] elements, int bone)
    {
        var first = elements[0];
        // Only the first "--" separates: "hat--red--big" gives the slot "hat" and the variant
        // "red--big". Other pieces have null for both.
        var names = IsVariant(first) ? GetId(first).Split("--", 2) : null;
        var looks = ((string?)first.Attribute("data-look"))?.Split(' ') ?? [];
        Pieces.Add(new Piece(bone, names?[0], names?[1], looks, (string?)first.Attribute("display") != "none", () =>
            {
                // The pieces of a rig read the same tree, so extraction is done by one thread at a
                // time.
                lock (_svg)
                    return SvgCache.ExtractElements(_svg, elements);
            }));
    }

    private void AddVariantsFrom(string art)
    {
        foreach (var element in ReadSvg(art).Elements())
        {
            var slot = GetId(element).Split("--")[0];
            // Set before Add, because the element still belongs to the included file and Add
            // therefore inserts a copy. Null removes the attribute, so plain parts are visible
            // while variants start hidden.
            element.SetAttributeValue("display", IsVariant(element) ? "none" : null);
            var home = IsVariant(element) ? _svg.Elements().FirstOrDefault(group => GetId(group) == slot) : _svg;
            (home ?? throw new InvalidDataException($"'{art}' has a variant for '{slot}', but no part with this name")).Add(element);
        }
    }

    private XElement ReadSvg(string art)
    {
        _filePaths.Add(Sprite.FindPath(art) ?? throw new FileNotFoundException($"there is no picture {art}"));
        return XElement.Load(_filePaths[^1]);
    }

    internal sealed record Bone(string Name, Vector2 Pivot, string? Parent);

    internal sealed record Piece(
        int BoneIndex,
        string? Slot,
        string? Variant,
        string[] OutfitNames,
        bool IsShownByDefault,
        Func<string> ReadSvg
    )
    {
        private readonly Dictionary<string, Sprite> _sprites = [];

        public string[] Colors => field ??= [.. PaletteSwap.FindColors(ReadSvg()).Distinct()];

        /// <summary>Figures share a sprite as long as they agree in the dyes that touch this piece.</summary>
        public Sprite GetDyedSprite(IEnumerable<(string Name, PaletteSwap Dye, string Color)> dyes)
        {
            // Sorting by name gives the same key whatever order the dyes come in. It also settles
            // which dye wins if two know the same color, as ReplaceColors takes the first match.
            var used = dyes.Where(dye => dye.Dye.AffectsPiece(this)).OrderBy(dye => dye.Name).ToList();
            var key = string.Concat(used.Select(dye => dye.Name + dye.Color));
            if (_sprites.TryGetValue(key, out var sprite))
                return sprite;
            return _sprites[key] = Sprite.CreateCropped($"{Slot}--{Variant}", () =>
                PaletteSwap.ReplaceColors(ReadSvg(), used.ConvertAll(dye => (dye.Dye, dye.Color)))
            );
        }
    }
}
