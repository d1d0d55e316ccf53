using Newtonsoft.Json.Linq;

namespace VevazAzovaz.TimedFeatures;

/// <summary>Brings the looks of seasons by their labels.</summary>
internal static class SeasonLooks
{
    public const string Folder = "seasons";
    public const string CommonFile = $"{Folder}/common.json";

    private static readonly JsonSerializer Serializer = new()
    {
        MissingMemberHandling = MissingMemberHandling.Error,
        Converters = { new ItemSetReader.SpriteByName(), new ItemSetReader.ColorByCode() },
    };

    private static readonly Dictionary<string, LateContent<SeasonPassSeasonAddressable>> _looks = [];

    /// <summary>Null while the season's content is not here, or if there is none for it. Whoever asks first has it fetched.</summary>
    public static SeasonPassSeasonAddressable? GetSeasonPassAddressable(string label)
    {
        if (label == "")
            return null;
        var downloader = MasterController.Instance.AddressableDownloader;
        if (!_looks.TryGetValue(label, out var look))
        {
            _looks[label] = look = new(() => Read(label));
            downloader.AddRequest(
                new(FeatureIDs.SeasonPass, label)
                {
                    AddressableDownloadType = AddressableDownloadType.Immediately,
                    IEventTrigger = nameof(CameraEvent.CameraChangedRequest),
                    IsHere = () => look.IsHere,
                }
            );
        }
        return downloader.IsDownloaded(label) ? look.Value : null;
    }

    /// <summary>The passes look the same in every season.</summary>
    public static Sprite GetTicket(bool isSuper) => Sprite.Get(isSuper ? "seasons/pass-super" : "seasons/pass-gold");

    /// <summary>A season's file names only what is its own.</summary>
    public static SeasonPassSeasonAddressable? Read(string label) =>
        Assets.TextOrNull($"{Folder}/{label}.json") is { } own ? ReadText(own) : null;

    public static SeasonPassSeasonAddressable ReadText(string own)
    {
        var json = JObject.Parse(Assets.Text(CommonFile));
        json.Merge(JObject.Parse(own), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return json.ToObject<SeasonPassSeasonAddressable>(Serializer)!;
    }
}
