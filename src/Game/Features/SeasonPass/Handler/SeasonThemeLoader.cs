using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Loads the themes of seasons by their labels.</summary>
internal static class SeasonThemeLoader
{
    public const string SeasonThemeFolder = "seasons";
    public const string DefaultSeasonThemeFilePath = $"{SeasonThemeFolder}/common.json";

    private static readonly JsonSerializer Serializer = new()
    {
        MissingMemberHandling = MissingMemberHandling.Error,
        Converters = { new ItemSetReader.SpriteJsonConverter(), new ItemSetReader.ColorJsonConverter() },
    };

    private static readonly PerGame<Dictionary<string, DownloadablePackContent<SeasonTheme>>> ThemesByContentLabel = new(static () => []);

    /// <summary>Returns the theme, or null if it is not available yet. The first call requests the download.</summary>
    public static SeasonTheme? FindOrRequestTheme(string contentLabel)
    {
        if (contentLabel == "")
            return null;
        var downloader = CurrentGame.ContentDownloader;
        if (!ThemesByContentLabel.Value.TryGetValue(contentLabel, out var theme))
        {
            theme = new(() => ReadTheme(contentLabel));
            ThemesByContentLabel.Value[contentLabel] = theme;
            RequestDownload(downloader, contentLabel, theme);
        }
        return downloader.IsContentDownloaded(contentLabel) ? theme.Content : null;
    }

    private static void RequestDownload(ContentDownloader downloader, string contentLabel, DownloadablePackContent<SeasonTheme> theme) =>
        downloader.AddContentRequest(
            new(FeatureIDs.SeasonPass, contentLabel)
            {
                DownloadTiming = ContentDownloadTiming.Immediately,
                DownloadTrigger = ContentDownloader.ScreenChangeDownloadTrigger,
                IsContentAvailable = () => theme.IsAvailable,
            }
        );

    /// <summary>Returns the sprite of a pass, which is the same in every season.</summary>
    public static Sprite GetSeasonPassSprite(bool isSuperPass) => Sprite.Get(isSuperPass ? "seasons/pass-super" : "seasons/pass-gold");

    /// <summary>Reads a theme. Its file only contains what differs from the common theme.</summary>
    public static SeasonTheme? ReadTheme(string contentLabel) => Assets.ParseOrNull($"{SeasonThemeFolder}/{contentLabel}.json", ParseTheme);

    public static SeasonTheme ParseTheme(string seasonJson)
    {
        var json = Assets.Parse(DefaultSeasonThemeFilePath, JObject.Parse);
        json.Merge(JObject.Parse(seasonJson), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return json.ToObject<SeasonTheme>(Serializer)!;
    }
}
