using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>What a figure can do: <c>content/figures/{name}.json</c>, with its art, skins and clips.</summary>
public sealed class FigureData
{
    public const float FramesPerSecond = 30;

    private static readonly Dictionary<string, FigureData> Loaded = [];

    private readonly string _fingerprint;

    private FigureData(string name)
        : this(name, Assets.TextOrNull($"figures/{name}.json") ?? "{}") { }

    private FigureData(string name, string text)
    {
        Name = name;
        _fingerprint = CacheFiles.NameOf(text);
        var file = JObject.Parse(text);
        Art = (string?)file["art"] ?? (Sprite.Exists(name) ? name : Sprite.StandIn);
        Skins = file["skins"]?.ToObject<Dictionary<string, string[]>>() ?? [];
        Dyes = file["dyes"]?.ToObject<Dictionary<string, PaletteSwap>>() ?? [];
        Colors = file["colors"]?.ToObject<Dictionary<string, string>>() ?? [];
        Parents = file["parents"]?.ToObject<Dictionary<string, string>>() ?? [];
        Pivots = file["pivots"]
            ?.ToObject<Dictionary<string, string>>()
            ?.ToDictionary(pair => pair.Key, pair => ViewValues.ToVector(pair.Value))
            ?? [];
        Clips = (file["clips"] as JObject)
            ?.Properties()
            .ToDictionary(clip => clip.Name, clip => new FigureClip(clip.Name, (JObject)clip.Value))
            ?? [];
    }

    public string Name { get; }
    public string Art { get; }
    public IReadOnlyDictionary<string, FigureClip> Clips { get; }

    /// <summary>Each lists looks and variants ("outfit--gown"; "necklace--" for none).</summary>
    public IReadOnlyDictionary<string, string[]> Skins { get; }

    /// <summary>Another one as soon as anything has changed in its art, its clips or the code that draws it.</summary>
    internal string Fingerprint => $"{_fingerprint} {Rig.Load(Art).Fingerprint} {typeof(FigureData).Module.ModuleVersionId}";

    internal Dictionary<string, PaletteSwap> Dyes { get; }
    internal Dictionary<string, string> Colors { get; }
    internal Dictionary<string, string> Parents { get; }
    internal Dictionary<string, Vector2> Pivots { get; }

    public static bool Exists(string name) => Assets.Exists($"figures/{name}.json") || Sprite.Exists(name);

    /// <exception cref="Exception">The text is no figure's.</exception>
    public static void Check(string text) => _ = new FigureData("", text);

    /// <summary>What is wrong with its drawing, or else what the file names that this does not have.</summary>
    public static IEnumerable<string> Faults(string name)
    {
        var data = new FigureData(name);
        Rig rig;
        try
        {
            rig = new Rig(data.Art);
        }
        catch (Exception failure)
        {
            return [failure.Message];
        }
        var bones = data
            .Clips.Values.SelectMany(clip => clip.Curves.Select(curve => curve.Bone))
            .Concat(data.Parents.Values)
            .Concat(data.Pivots.Keys);
        var slots = data.Clips.Values.SelectMany(clip => clip.Shows.Select(show => show.Slot));
        return bones
            .Where(bone => rig.BoneIndex(bone) < 0)
            .Concat(slots.Where(slot => !rig.Pieces.Exists(piece => piece.Slot == slot)))
            .Distinct()
            .Select(part => $"there is no part '{part}'");
    }

    /// <summary>Whether a figure would understand the name among its skins.</summary>
    public bool HasSkin(string name) => Skins.TryGetValue(name, out var parts) ? parts.All(IsPart) : IsPart(name);

    internal (string Dye, string Color)? DyeOf(string skin) =>
        skin.Split('=') is [var dye, var name] && Dyes.ContainsKey(dye) && Colors.TryGetValue(name, out var color) ? (dye, color) : null;

    private bool IsPart(string name) =>
        DyeOf(name) is not null
        || Rig.Load(Art)
            .Pieces.Exists(piece => name == $"{piece.Slot}--{piece.Variant}" || name == $"{piece.Slot}--" || piece.Looks.Contains(name));

    public static FigureData Get(string name) => Loaded.TryGetValue(name, out var data) ? data : Loaded[name] = new FigureData(name);

    /// <summary>Figures whose files have come or gone are read anew for whoever asks next.</summary>
    internal static void Forget(HashSet<string> paths)
    {
        // One without a file of its own stands in with a gift until its art comes.
        foreach (var (name, data) in Loaded)
            if (
                paths.Contains($"{Packs.ContentPrefix}figures/{name}.json")
                || paths.Contains(Packs.ArtPrefix + Sprite.FileOf(data.Art))
                || paths.Contains(Packs.ArtPrefix + Sprite.FileOf(name))
            )
                Loaded.Remove(name);
        Rig.Forget(paths);
    }
}

internal enum Channel
{
    X,
    Y,
    Rotation,
    ScaleX,
    ScaleY,
    Alpha,
    Front,
}

/// <summary>One movement: curves such as "head.rotation": "0:0 0.5:-4 1:0", and changes of variant such as "mouth.show": "0:open 1:smile".</summary>
public sealed class FigureClip
{
    internal FigureClip(string name, JObject source)
    {
        Name = name;
        foreach (var (key, value) in source)
        {
            var text = Convert.ToString(((JValue)value!).Value, CultureInfo.InvariantCulture)!;
            switch (key.Split('.'))
            {
                case ["duration"]:
                    Duration = (float)value;
                    break;
                case ["events"]:
                    Events = [.. Steps(text).Select(step => (step.Time, int.Parse(step.Value, CultureInfo.InvariantCulture)))];
                    break;
                case [var slot, "show"]:
                    Shows.Add((slot, Steps(text)));
                    break;
                case [var bone, "scale"]:
                    Curves.AddRange((bone, Channel.ScaleX, Curve.Parse(text)), (bone, Channel.ScaleY, Curve.Parse(text)));
                    break;
                case [var bone, var channel]:
                    Curves.Add((bone, Enum.Parse<Channel>(channel, ignoreCase: true), Curve.Parse(text)));
                    break;
                default:
                    throw new InvalidDataException($"Clip '{name}' has no '{key}'");
            }
        }
        if (source["duration"] is null)
            Duration = Curves.Select(curve => curve.Curve.EndTime).Append(0).Max();
    }

    public string Name { get; }
    public float Duration { get; }

    internal List<(string Bone, Channel Channel, Curve Curve)> Curves { get; } = [];
    internal List<(string Slot, (float Time, string Value)[] Steps)> Shows { get; } = [];
    internal (float Time, int Value)[] Events { get; } = [];

    /// <summary>For a name that the figure lacks: it moves nothing, but it ends, so nobody waits for ever.</summary>
    internal static FigureClip Missing(string name) => new(name, new JObject { ["duration"] = 0.3f });

    private static (float Time, string Value)[] Steps(string text) =>
        [
            .. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
                .Select(step =>
                    step.Split(':') is [var time, var value] ? (float.Parse(time, CultureInfo.InvariantCulture), value) : (0f, step)
                ),
        ];
}
