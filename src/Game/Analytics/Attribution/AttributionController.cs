using System.Globalization;
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Learns where the player came from, and tells the remote configuration, whose rules may depend on it.</summary>
public sealed partial class AttributionController : BaseSubscriber
{
    public const string MediaSourceOrganic = "Organic";
    public const int MaxLevelForMediaSourceChange = 5;
    private const string MediaSource = "media_source",
        Status = "af_status";

    private readonly PlatformPlugin<IAttribution> _service = new(() => PlatformAttribution?.Invoke());

    /// <summary>What happened before the service had answered; null once that is known.</summary>
    private List<Action>? _waiting = [];
    private AttributionEntity? _answer;
    private bool _isConnected,
        _isConversionProcessed;

    /// <summary>A build that has such a service sets this before the game starts.</summary>
    public static Func<IAttribution>? PlatformAttribution { get; set; }

    /// <summary>What the game keeps of an answer.</summary>
    public static IReadOnlyList<string> AttributeKeys { get; } =
    [
        "ad_group_name",
        "ad_id",
        "adgroup",
        "adgroup_id",
        "af_ad",
        "af_ad_id",
        "af_adset",
        "af_adset_id",
        "af_c_id",
        "af_cost_value",
        "af_siteid",
        "campaign",
        "campaign_id",
        MediaSource,
        "af_cpi",
        Status,
        "af_channel",
        "pid",
        "adset",
        "adset_id",
    ];

    /// <summary>Of a player who has come by herself, as everybody has where no service knows better.</summary>
    public static IReadOnlyDictionary<string, string> OrganicAnswer { get; } =
        new Dictionary<string, string> { [Status] = MediaSourceOrganic, ["af_channel"] = "organic" };

    private static AnalyticsEntity Analytics => ConfigClient.AnalyticsEntity!;

    private bool MayBeHeard => _isConnected || _waiting != null;

    private static bool IsTargeted => CurrentGame.Player?.AttributionEntity?.IsProcessed == true;

    /// <summary>A start need not wait longer: the answer is there, or the player's record holds one.</summary>
    public bool FirstInitFinished() => IsTargeted || _isConversionProcessed;

    public async Task Initialize()
    {
        long asked = DateUtils.CurrentMillisecond();
        var answer = PlatformAttribution == null ? OrganicAnswer : await AskService();
        SendWaiting();
        if (answer != null)
        {
            TakeConversionData(answer, DateUtils.CurrentMillisecond() - asked);
            return;
        }
        _isConversionProcessed = true;
        var failure = _service.Failure?.Message ?? "not connected";
        LogManager.Log($"Appsflyer onConversionDataFail : {failure}");
        Tell(isSuccess: false, failure, [], DateUtils.CurrentMillisecond() - asked);
    }

    /// <summary>Who cannot be asked today has not said that the player came by herself.</summary>
    private async Task<IReadOnlyDictionary<string, string>?> AskService()
    {
        _isConnected = await _service.Ask(service => service.Connect());
        if (!_isConnected)
            return null;
        _service.Tell(service => service.SetUserID(Analytics.IdentifierEntity.DeviceID));
        SendRetentionEvents();
        WatchFirstDay().Forget();
        SendWaiting();
        return await _service.Ask(service => service.GetConversionData());
    }

    /// <summary>Puts the answer into a record that has come since.</summary>
    public void SetAttributionEntity()
    {
        if (CurrentGame.Player is { } player && _answer != null)
        {
            player.AttributionEntity = _answer;
            LogManager.LogToAll("Appsflyer entity set correctly");
        }
    }

    /// <summary>For testers: as if the service had sent somebody from an ad.</summary>
    public void SetConversionDataOfAd() =>
        Accept(
            new Dictionary<string, string>
            {
                [Status] = "Non-organic",
                [MediaSource] = "applovin_int",
                ["campaign"] = "test_campaign",
                ["adgroup"] = "test_adgroup",
                ["af_channel"] = "video",
                ["af_ad"] = "test_ad",
                ["af_siteid"] = "12345",
            },
            0
        );

    /// <summary>For testers: as if the player had come by herself.</summary>
    public void SetConversationDataOrganic() => Accept(OrganicAnswer, 0);

    /// <summary>The first answer stays, and none is taken from a player who has long been here.</summary>
    private static bool ValidToChangeMediaSource()
    {
        if (!IsTargeted)
            return true;
        var player = CurrentGame.Player!;
        if (player.User.Level > MaxLevelForMediaSourceChange || !string.IsNullOrWhiteSpace($"{UserAttributes.GetAttribute(MediaSource)}"))
            return false;
        if (string.IsNullOrWhiteSpace(player.AttributionEntity!.media_source))
            return true;
        UserAttributes.SetAttribute(MediaSource, player.AttributionEntity.media_source);
        return false;
    }

    private static void Tell(bool isSuccess, string error, Dictionary<string, string> data, long duration) =>
        EventBus<ReportEvent.ConversionDataEvent>.Raise(new(isSuccess, error, data, duration, IsTargeted));

    private void TakeConversionData(IReadOnlyDictionary<string, string> answer, long duration)
    {
        if (_isConversionProcessed)
            return;
        _isConversionProcessed = true;
        var isValid = ValidToChangeMediaSource();
        LogManager.Log($"Appsflyer isValidToUpdateConversionData {isValid} onConversionDataSuccess : {string.Join(", ", answer)}");
        if (isValid)
            Accept(answer, duration);
    }

    private void Accept(IReadOnlyDictionary<string, string> answer, long duration)
    {
        var data = answer.Where(entry => AttributeKeys.Contains(entry.Key)).ToDictionary();
        if (data.GetValueOrDefault(Status) == MediaSourceOrganic)
            data[MediaSource] = MediaSourceOrganic;
        if (CurrentGame.PlayerLevel <= MaxLevelForMediaSourceChange)
            Take(data);
        else
            LogManager.Log($"Appsflyer SetVeskAppsflyerAttributes skipped because level is higher than {MaxLevelForMediaSourceChange}");
        Tell(isSuccess: true, "", data, duration);
    }

    private void Take(Dictionary<string, string> data)
    {
        string Text(string key) => data.GetValueOrDefault(key, "");
        float Number(string key) => float.TryParse(Text(key), CultureInfo.InvariantCulture, out float number) ? number : 0;

        _answer = new()
        {
            IsProcessed = true,
            ad_id = Text("ad_id"),
            af_ad = Text("af_ad"),
            af_ad_id = Text("af_ad_id"),
            af_c_id = Text("af_c_id"),
            af_cost_value = Number("af_cost_value"),
            af_siteid = Text("af_siteid"),
            campaign = Text("campaign"),
            campaign_id = Text("campaign_id"),
            media_source = Text(MediaSource),
            af_cpi = Number("af_cpi"),
            af_status = Text(Status),
        };
        // A tester's link names another source.
        string source = Store.GetString(ConfigClient.PrefsConfigMediaSource) is { Length: > 0 } tester ? tester : _answer.media_source;
        UserAttributes.SetAttributes(
            new Dictionary<string, JToken?>
            {
                ["ad_id"] = _answer.ad_id,
                ["af_ad"] = _answer.af_ad,
                ["af_ad_id"] = _answer.af_ad_id,
                ["af_c_id"] = _answer.af_c_id,
                ["af_cost_value"] = _answer.af_cost_value,
                ["af_siteid"] = _answer.af_siteid,
                ["campaign"] = _answer.campaign,
                ["campaign_id"] = _answer.campaign_id,
                [MediaSource] = source,
                ["af_cpi"] = _answer.af_cpi,
                [Status] = _answer.af_status,
            }
        );
        LogManager.LogToAll($"Appsflyer Vesk SetAttributes called. Appsflyer media_source: {source}");
        SetAttributionEntity();
    }
}
