/*
 * Reads a figure's description from JSON and turns it into lookups for skins, dyes, bones and
 * clips. Get keeps one shared instance per content folder and name, until RemoveFromCache drops it
 * after a file change. Each entry of "clips" becomes a FigureClip, whose keys are sorted into bone
 * curves, variant changes and timed events while it is constructed. Figure evaluates these lists
 * at a clip position in seconds and uses PoseChannel to place the results in its pose. FindErrors
 * and HasSkin compare the names in the description with the parts of the drawing.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>The art, skins and clips of a figure, from <c>content/figures/{name}.json</c>.</summary>
public sealed class FigureData
{
    /// <summary>
    /// Converts clip positions to frame numbers: 0.5 seconds is frame 15. The times in clips are in
    /// seconds and do not depend on it.
    /// </summary>
    public const float FramesPerSecond = 30;

    /// <summary>
    /// The folder is part of the key, so figures with the same name in different content folders do
    /// not replace each other.
    /// </summary>
    private static readonly Dictionary<(string ContentFolder, string Name), FigureData> FiguresByFolderAndName = [];

    private readonly string _contentHash;

    /// <summary>
    /// Without a file, the text "{}" gives a figure without clips or skins, which can still show a
    /// drawing of its own name.
    /// </summary>
    private FigureData(string name)
        : this(name, Assets.ReadTextOrNull($"figures/{name}.json") ?? "{}") { }

    private FigureData(string name, string text)
    {
        Name = name;
        _contentHash = CacheFiles.ComputeHash(text);
        var file = JObject.Parse(text);
        // Prefers the art that the file names, then a drawing named like the figure, then the
        // placeholder.
        ArtName = (string?)file["art"] ?? (Sprite.Exists(name) ? name : Sprite.PlaceholderName);
        // A missing section becomes an empty dictionary here and below, so readers need no null
        // checks.
        PartNamesBySkin = file["skins"]?.ToObject<Dictionary<string, string[]>>() ?? [];
        PaletteSwapsByDye = file["dyes"]?.ToObject<Dictionary<string, PaletteSwap>>() ?? [];
        DyeColorsByName = file["colors"]?.ToObject<Dictionary<string, string>>() ?? [];
        ParentsByBone = file["parents"]?.ToObject<Dictionary<string, string>>() ?? [];
        // Pivots are written as text and are parsed here, so a malformed one fails on loading and
        // not while drawing.
        PivotsByBone = file["pivots"]
            ?.ToObject<Dictionary<string, string>>()
            ?.ToDictionary(pair => pair.Key, pair => ViewAttributeParser.ParseVector(pair.Value))
            ?? [];
        ClipsByName = (file["clips"] as JObject)
            ?.Properties()
            .ToDictionary(clip => clip.Name, clip => new FigureClip(clip.Name, (JObject)clip.Value))
            ?? [];
    }

    public string Name { get; }
    public string ArtName { get; }
    public IReadOnlyDictionary<string, FigureClip> ClipsByName { get; }

    /// <summary>The outfits and variants that each skin consists of, such as "outfit--gown", or "necklace--" for no necklace.</summary>
    public IReadOnlyDictionary<string, string[]> PartNamesBySkin { get; }

    /// <summary>A hash of the art, the clips and the code that draws them.</summary>
    internal string ContentHash => $"{_contentHash} {FigureRig.Load(ArtName).ContentHash} {typeof(FigureData).Module.ModuleVersionId}";

    internal Dictionary<string, PaletteSwap> PaletteSwapsByDye { get; }
    internal Dictionary<string, string> DyeColorsByName { get; }
    internal Dictionary<string, string> ParentsByBone { get; }
    internal Dictionary<string, Vector2> PivotsByBone { get; }

    /// <summary>
    /// A drawing alone is enough, since the constructor can do without a JSON file.
    /// </summary>
    public static bool Exists(string name) => Assets.Exists($"figures/{name}.json") || Sprite.Exists(name);

    /// <exception cref="Exception">The text does not describe a figure.</exception>
    public static void ThrowIfInvalid(string fileContent) => _ = new FigureData("", fileContent);

    /// <summary>
    /// Returns the error in the figure's drawing, or the names of parts that the figure's file mentions but the drawing lacks.
    /// </summary>
    public static IEnumerable<string> FindErrors(string name)
    {
        // Bypasses the cache, so the current content of the file is checked. It is outside the try
        // block: errors in the JSON are thrown, and errors in the drawing are returned.
        var data = new FigureData(name);
        FigureRig rig;
        try
        {
            // Constructed directly instead of through FigureRig.Load, so the drawing is read for
            // this check.
            rig = new FigureRig(data.ArtName);
        }
        catch (Exception failure)
        {
            return [failure.Message];
        }
        return FindMissingParts(data, rig).Select(part => $"there is no part '{part}'");
    }

    /// <summary>
    /// Collects the bones that clips move, that serve as new parents or that get a new pivot, and
    /// the slots whose variants clips change. A name that is missing several times is reported
    /// once.
    /// </summary>
    private static IEnumerable<string> FindMissingParts(FigureData data, FigureRig rig)
    {
        var bones = data
            .ClipsByName.Values.SelectMany(clip => clip.BoneCurves.Select(curve => curve.Bone))
            .Concat(data.ParentsByBone.Values)
            .Concat(data.PivotsByBone.Keys);
        var slots = data.ClipsByName.Values.SelectMany(clip => clip.VariantChanges.Select(change => change.Slot));
        var missingBones = bones.Where(bone => rig.FindBoneIndex(bone) < 0);
        var missingSlots = slots.Where(slot => !rig.Pieces.Exists(piece => piece.Slot == slot));
        return missingBones.Concat(missingSlots).Distinct();
    }

    /// <summary>True if the name is a skin, an outfit, a variant or a dye of this figure.</summary>
    public bool HasSkin(string name) => PartNamesBySkin.TryGetValue(name, out var parts) ? parts.All(HasPart) : HasPart(name);

    /// <summary>
    /// For "hair=honey", "hair" must be a dye and "honey" a color name. The result holds the
    /// color's value from the file, not its name. Anything else gives null, and the caller then
    /// treats the name as a variant or outfit.
    /// </summary>
    internal (string Dye, string Color)? FindDyeAndColor(string skin)
    {
        var dyeAndColor = skin.Split('=');
        if (dyeAndColor.Length != 2 || !PaletteSwapsByDye.ContainsKey(dyeAndColor[0]))
            return null;
        return DyeColorsByName.TryGetValue(dyeAndColor[1], out var color) ? (dyeAndColor[0], color) : null;
    }

    /// <summary>
    /// Accepts the same forms of names as Figure.ApplySkin, so both must be changed together.
    /// </summary>
    private bool HasPart(string name)
    {
        if (FindDyeAndColor(name) is not null)
            return true;
        return FigureRig.Load(ArtName).Pieces.Exists(IsNamed);

        // "necklace--" counts as a part if the slot has at least one piece, because it empties
        // that slot.
        bool IsNamed(FigureRig.Piece piece) =>
            name == $"{piece.Slot}--{piece.Variant}" || name == $"{piece.Slot}--" || piece.OutfitNames.Contains(name);
    }

    /// <summary>
    /// Callers share the returned instance. If the file cannot be parsed, the constructor throws
    /// before anything is stored, and the next call tries again.
    /// </summary>
    public static FigureData Get(string name)
    {
        var key = (Assets.ContentFolder, name);
        if (!FiguresByFolderAndName.TryGetValue(key, out var data))
        {
            data = new FigureData(name);
            FiguresByFolderAndName[key] = data;
        }
        return data;
    }

    /// <summary>Removes figures from the cache if their files were added or removed, so that they are loaded again.</summary>
    internal static void RemoveFromCache(HashSet<string> paths)
    {
        // Removing entries during the loop is allowed, because Dictionary.Remove does not
        // invalidate the enumerator in modern .NET.
        foreach (var (key, data) in FiguresByFolderAndName)
        {
            var hasNewData = paths.Contains($"{ContentPacks.ContentFolderPrefix}figures/{data.Name}.json");
            var hasNewArt = paths.Contains(ContentPacks.ArtFolderPrefix + Sprite.GetSvgFileName(data.ArtName));
            // A figure without art shows a placeholder. It is loaded again when a drawing with the figure's name is added.
            var hasNewArtNamedLikeFigure = paths.Contains(ContentPacks.ArtFolderPrefix + Sprite.GetSvgFileName(data.Name));
            // Only the cache entry goes. A Figure that already holds the data keeps it until its
            // Data is set again.
            if (hasNewData || hasNewArt || hasNewArtNamedLikeFigure)
                FiguresByFolderAndName.Remove(key);
        }
        // Rigs have a cache of their own, which would otherwise still supply the old drawing to
        // reloaded figures.
        FigureRig.RemoveFromCache(paths);
    }
}

/// <summary>
/// The order sets each value's place in a bone's block of the pose array, and the number of members
/// must match Figure.PoseValuesPerBone. The names are also the channel names in clip files, in any
/// case, so renaming one breaks keys such as "head.rotation".
/// </summary>
internal enum PoseChannel
{
    X,
    Y,
    Rotation,
    ScaleX,
    ScaleY,
    Alpha,
    Front,
}

/// <summary>
/// An animation. It contains curves such as "head.rotation": "0:0 0.5:-4 1:0", and changes of variants such as "mouth.show": "0:open
/// 1:smile".
/// </summary>
public sealed class FigureClip
{
    internal FigureClip(string name, JObject source)
    {
        Name = name;
        foreach (var (key, value) in source)
        {
            // Numbers and strings both become text, so a lone step may be written as a bare
            // number. The invariant culture keeps the decimal point on every system.
            var text = Convert.ToString(((JValue)value!).Value, CultureInfo.InvariantCulture)!;
            // The order of the cases matters: "show" and "scale" must come before the general
            // channel, because Enum.Parse knows neither and would throw.
            switch (key.Split('.'))
            {
                case ["duration"]:
                    Duration = (float)value;
                    break;
                case ["events"]:
                    TimedEvents =
                    [
                        .. ParseTimedValues(text).Select(step => (step.Time, int.Parse(step.Value, CultureInfo.InvariantCulture))),
                    ];
                    break;
                case [var slot, "show"]:
                    VariantChanges.Add((slot, ParseTimedValues(text)));
                    break;
                case [var bone, "scale"]:
                    // One "scale" curve drives both axes, so the bone keeps its proportions.
                    BoneCurves.AddRange(
                        (bone, PoseChannel.ScaleX, KeyframeCurve.Parse(text)),
                        (bone, PoseChannel.ScaleY, KeyframeCurve.Parse(text))
                    );
                    break;
                case [var bone, var channel]:
                    BoneCurves.Add((bone, Enum.Parse<PoseChannel>(channel, ignoreCase: true), KeyframeCurve.Parse(text)));
                    break;
                default:
                    throw new InvalidDataException($"Clip '{name}' has no '{key}'");
            }
        }
        // Without a duration, the clip lasts as long as its longest bone curve. Variant changes
        // and events do not extend it. The appended 0 keeps Max from throwing if there are no
        // curves.
        if (source["duration"] is null)
            Duration = BoneCurves.Select(curve => curve.Curve.EndTime).Append(0).Max();
    }

    public string Name { get; }
    public float Duration { get; }

    internal List<(string Bone, PoseChannel Channel, KeyframeCurve Curve)> BoneCurves { get; } = [];
    internal List<(string Slot, (float Time, string Value)[] Steps)> VariantChanges { get; } = [];
    internal (float Time, int Value)[] TimedEvents { get; } = [];

    /// <summary>Creates a short clip without movements, which replaces a clip that the figure lacks.</summary>
    internal static FigureClip CreatePlaceholder(string name) => new(name, new JObject { ["duration"] = 0.3f });

    /// <summary>
    /// "0:open 1:smile" gives (0, "open") and (1, "smile"). The order of the text is kept, not
    /// sorted.
    /// </summary>
    private static (float Time, string Value)[] ParseTimedValues(string text) =>
        Array.ConvertAll(text.Split(' ', StringSplitOptions.RemoveEmptyEntries), ParseTimedValue);

    private static (float Time, string Value) ParseTimedValue(string text)
    {
        var timeAndValue = text.Split(':');
        // A value without a time applies from the start: "open" gives (0, "open").
        if (timeAndValue.Length != 2)
            return (0, text);
        return (float.Parse(timeAndValue[0], CultureInfo.InvariantCulture), timeAndValue[1]);
    }
}
