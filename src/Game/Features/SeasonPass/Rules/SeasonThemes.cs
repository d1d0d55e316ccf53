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
        Converters = { new ItemSetReader.SpriteJsonConverter(), new ItemSetReader.ColorJsonConverter() },
    };

    private static readonly Dictionary<string, PackContent<SeasonTheme>> _themesByLabel = [];

    /// <summary>Null while the season's content is not here, or if there is none for it. Whoever asks first has it fetched.</summary>
    public static SeasonTheme? FindTheme(string label)
    {
        if (label == "")
            return null;
        var downloader = MasterController.Instance.ContentDownloader;
        if (!_themesByLabel.TryGetValue(label, out var theme))
        {
            theme = new(() => ReadTheme(label));
            _themesByLabel[label] = theme;
            downloader.AddRequest(
                new(FeatureIDs.SeasonPass, label)
                {
                    ContentDownloadType = ContentDownloadType.Immediately,
                    DownloadTrigger = nameof(CameraEvents.CameraChangedRequest),
                    IsContentAvailable = () => theme.IsAvailable,
                }
            );
        }
        return downloader.IsDownloaded(label) ? theme.Value : null;
    }

    /// <summary>Another downloader has to be asked for them.</summary>
    public static void ClearCache() => _themesByLabel.Clear();

    /// <summary>The passes look the same in every season.</summary>
    public static Sprite GetTicket(bool isSuper) => Sprite.Get(isSuper ? "seasons/pass-super" : "seasons/pass-gold");

    /// <summary>A season's file names only what is its own.</summary>
    public static SeasonTheme? ReadTheme(string label) =>
        Assets.ReadTextOrNull($"{Folder}/{label}.json") is { } own ? ParseTheme(own) : null;

    public static SeasonTheme ParseTheme(string seasonJson)
    {
        var json = JObject.Parse(Assets.ReadText(CommonFile));
        json.Merge(JObject.Parse(seasonJson), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return json.ToObject<SeasonTheme>(Serializer)!;
    }
}
