using System.Xml.Linq;

namespace Engine;

/// <summary>
/// The parts of a drawing. Each group directly below the SVG's root is a bone that rotates around <c>data-pivot</c> and follows the bone
/// <c>data-parent</c>. Groups named "slot--variant" are alternatives, of which one is visible. The root's <c>data-include</c> names files
/// with more variants.
/// </summary>
internal sealed class FigureRig
{
    public const string RootBone = "figure";

    private static readonly Dictionary<string, FigureRig> RigsByArt = [];

    private readonly XElement _svgRoot;
    private readonly List<string> _filePaths = [];

    /// <exception cref="Exception">The drawing is missing or cannot be used as a figure.</exception>
    internal FigureRig(string art)
    {
        _svgRoot = ReadSvg(art);
        foreach (var more in ((string?)_svgRoot.Attribute("data-include"))?.Split(' ') ?? [])
            AddPartsFromIncludedDrawing(more);
        var box = ViewAttributeParser.ParseNumbers((string)_svgRoot.Attribute("viewBox")!);
        ViewBox = new Rect(box[0], box[1], box[2], box[3]);

        // The display size of the SVG is set to the size of its view box, so that all parts are drawn in the units of the view box.
        _svgRoot.SetAttributeValue("width", box[2]);
        _svgRoot.SetAttributeValue("height", box[3]);
        Bones.Add(new Bone(RootBone, new Vector2(ViewBox.Center.X, ViewBox.Max.Y), Parent: null));
        AddPieces(_svgRoot, 0);
    }

    /// <summary>A hash of the content of all files that the drawing consists of.</summary>
    public string ContentHash => field ??= CacheFiles.ComputeHash(string.Concat(_filePaths.Select(File.ReadAllText)));

    /// <summary>The view box of the SVG; y points down.</summary>
    public Rect ViewBox { get; }
    public List<Bone> Bones { get; } = [];

    /// <summary>The pieces in drawing order.</summary>
    public List<Piece> Pieces { get; } = [];

    /// <remarks>
    /// If the art cannot be used, this returns a placeholder, so that unfinished art never stops the game. The content check reports such
    /// art.
    /// </remarks>
    public static FigureRig Load(string artName)
    {
        lock (RigsByArt)
        {
            if (!RigsByArt.TryGetValue(artName, out var rig))
            {
                rig = LoadOrCreatePlaceholder(artName);
                RigsByArt[artName] = rig;
            }
            return rig;
        }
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
        foreach (var art in RigsByArt.Keys.Where(art => paths.Contains(ContentPacks.ArtFolderPrefix + Sprite.GetSvgFileName(art))))
            RigsByArt.Remove(art);
    }

    private static FigureRig LoadOrCreatePlaceholder(string artName)
    {
        try
        {
            return new FigureRig(artName);
        }
        catch (Exception failure) when (artName != Sprite.PlaceholderName)
        {
            Log.Warning($"The figure {artName} cannot be loaded: {failure.Message}");
            return Load(Sprite.PlaceholderName);
        }
    }

    private static string GetId(XElement element) => (string?)element.Attribute("id") ?? "";

    private static string GetSlotName(XElement element) => GetId(element).Split("--")[0];

    private static bool IsSlotVariant(XElement element) => GetId(element).Contains("--");

    private static bool ContainsSlotVariantOrPivot(XElement element) =>
        element.Descendants().Any(inner => IsSlotVariant(inner) || inner.Attribute("data-pivot") is not null);

    private void AddPieces(XElement group, int boneIndex)
    {
        // Neighboring elements that never move or change separately are combined and drawn as one piece.
        var plainElements = new List<XElement>();
        foreach (var element in group.Elements().Where(element => element.Name.LocalName is not ("defs" or "title")))
        {
            var isVariant = IsSlotVariant(element);
            var hasSeparateParts = !isVariant && ContainsSlotVariantOrPivot(element);
            var movesOrChangesSeparately = isVariant || hasSeparateParts || IsBone(element, group);
            if (!movesOrChangesSeparately)
            {
                plainElements.Add(element);
                continue;
            }
            AddPieceIfNotEmpty(plainElements, boneIndex);
            plainElements.Clear();

            var ownBone = GetOrAddBone(element, group, groupBoneIndex: boneIndex);
            if (hasSeparateParts)
                AddPieces(element, ownBone);
            else
                AddPiece([element], ownBone);
        }
        AddPieceIfNotEmpty(plainElements, boneIndex);
    }

    private void AddPieceIfNotEmpty(List<XElement> elements, int boneIndex)
    {
        if (elements.Count > 0)
            AddPiece([.. elements], boneIndex);
    }

    private bool IsBone(XElement element, XElement group)
    {
        var canMove = group == _svgRoot || element.Attribute("data-pivot") is not null;
        return canMove && !IsSlotVariant(element) && GetId(element) != "";
    }

    private int GetOrAddBone(XElement element, XElement group, int groupBoneIndex)
    {
        if (IsBone(element, group))
            return AddBone(element, groupBoneIndex);
        var isVariantInRoot = IsSlotVariant(element) && group == _svgRoot;
        return isVariantInRoot ? FindOrAddBoneOfVariant(element, groupBoneIndex) : groupBoneIndex;
    }

    private int FindOrAddBoneOfVariant(XElement variant, int parentIndex)
    {
        var index = FindBoneIndex(GetSlotName(variant));
        return index >= 0 ? index : AddBone(variant, parentIndex);
    }

    private int AddBone(XElement element, int parentIndex)
    {
        var pivot = element.Attribute("data-pivot") is { } given ? ViewAttributeParser.ParseVector(given.Value) : Bones[0].Pivot;
        var parentName = (string?)element.Attribute("data-parent") ?? Bones[parentIndex].Name;
        Bones.Add(new Bone(GetSlotName(element), pivot, parentName));
        return Bones.Count - 1;
    }

    private void AddPiece(XElement[] elements, int boneIndex)
    {
        var first = elements[0];
        var slotAndVariant = IsSlotVariant(first) ? GetId(first).Split("--", 2) : null;
        var outfitNames = ((string?)first.Attribute("data-look"))?.Split(' ') ?? [];
        var isShownByDefault = (string?)first.Attribute("display") != "none";
        Pieces.Add(new Piece(boneIndex, slotAndVariant?[0], slotAndVariant?[1], outfitNames, isShownByDefault, ReadPieceSvg));

        string ReadPieceSvg()
        {
            lock (_svgRoot)
                return SvgCache.ExtractElements(_svgRoot, elements);
        }
    }

    private void AddPartsFromIncludedDrawing(string artName)
    {
        foreach (var element in ReadSvg(artName).Elements())
        {
            if (IsSlotVariant(element))
            {
                AddHiddenVariant(element, artName);
                continue;
            }
            element.SetAttributeValue("display", null);
            _svgRoot.Add(element);
        }
    }

    private void AddHiddenVariant(XElement element, string artName)
    {
        element.SetAttributeValue("display", "none");
        var slot = GetSlotName(element);
        var slotGroup = _svgRoot.Elements().FirstOrDefault(group => GetId(group) == slot);
        if (slotGroup is null)
            throw new InvalidDataException($"'{artName}' has a variant for '{slot}', but no part with this name");
        slotGroup.Add(element);
    }

    private XElement ReadSvg(string artName)
    {
        var path = Sprite.FindSvgFilePath(artName) ?? throw new FileNotFoundException($"there is no picture {artName}");
        _filePaths.Add(path);
        return XElement.Load(path);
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
        private readonly Dictionary<string, Sprite> _spritesByDyes = [];

        public string[] Colors => field ??= [.. PaletteSwap.FindColors(ReadSvg()).Distinct()];

        /// <summary>
        /// Returns the piece's sprite, colored with the given dyes. Figures share the sprite if the dyes that affect this piece are the
        /// same.
        /// </summary>
        public Sprite GetDyedSprite(IEnumerable<(string Name, PaletteSwap Dye, string Color)> dyes)
        {
            var usedDyes = dyes.Where(dye => dye.Dye.AffectsFigurePiece(this)).OrderBy(dye => dye.Name).ToList();
            var key = string.Concat(usedDyes.Select(dye => dye.Name + dye.Color));
            if (_spritesByDyes.TryGetValue(key, out var cachedSprite))
                return cachedSprite;
            var colors = usedDyes.ConvertAll(dye => (dye.Dye, dye.Color));
            var sprite = Sprite.CreateCroppedFromSvg($"{Slot}--{Variant}", () => PaletteSwap.ReplaceColors(ReadSvg(), colors));
            _spritesByDyes[key] = sprite;
            return sprite;
        }
    }
}
