using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Brings the looks of seasons by their labels.</summary>
internal static class SeasonThemes
{
    public const string Folder = "seasons";
    public const string CommonFile = $"{Folder}/common.json";

    private static readonly JsonSerializer Serializer = new()
    {
        MissingMemberHandling = MissingMemberHandling.Error,
        Converters = { new ItemSetReader.SpriteByName(), new ItemSetReader.ColorByCode() },
    };

    private static readonly Dictionary<string, PackContent<SeasonContent>> _looks = [];

    /// <summary>Null while the season's content is not here, or if there is none for it. Whoever asks first has it fetched.</summary>
    public static SeasonContent? GetSeasonPassContent(string label)
    {
        if (label == "")
            return null;
        var downloader = MasterController.Instance.ContentDownloader;
        if (!_looks.TryGetValue(label, out var look))
        {
            _looks[label] = look = new(() => Read(label));
            downloader.AddRequest(
                new(FeatureIDs.SeasonPass, label)
                {
                    ContentDownloadType = ContentDownloadType.Immediately,
                    IEventTrigger = nameof(CameraEvent.CameraChangedRequest),
                    IsHere = () => look.IsHere,
                }
            );
        }
        return downloader.IsDownloaded(label) ? look.Value : null;
    }

    /// <summary>Another downloader has to be asked for them.</summary>
    public static void Forget() => _looks.Clear();

    /// <summary>The passes look the same in every season.</summary>
    public static Sprite GetTicket(bool isSuper) => Sprite.Get(isSuper ? "seasons/pass-super" : "seasons/pass-gold");

    /// <summary>A season's file names only what is its own.</summary>
    public static SeasonContent? Read(string label) => Assets.TextOrNull($"{Folder}/{label}.json") is { } own ? ReadText(own) : null;

    public static SeasonContent ReadText(string own)
    {
        var json = JObject.Parse(Assets.Text(CommonFile));
        json.Merge(JObject.Parse(own), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return json.ToObject<SeasonContent>(Serializer)!;
    }
}
