/*
 * Groups events with the user, app and device data that the service receives alongside them.
 * Create copies the session properties and device details into a new batch and stamps it last;
 * events are then added to event_list. The timestamp and the id change together, through
 * SetTimestampAndBatchId.
 */
namespace ConfigSdk;

/// <summary>Events that are saved and sent together, in the service's wire format. Members without a value are sent as null.</summary>
public class AnalyticsEventBatch
{
    public List<CollectedAnalyticsEvent> event_list = [];
    public long batch_ts;
    public string batch_id = "";
    public string user_id = "";
    public string? os,
        os_version,
        install_source;
    public string app = "";
    public string version = "";
    public string? advertising_id,
        vendor_id,
        geo_region,
        geo_city,
        country,
        privacy_info,
        device_info;
    public string? device_model,
        device_type,
        device_name,
        device_brand,
        device_marketing_name,
        device_hardware_model,
        device_language;
    public int attempt_number;
    public string? session_id;

    /// <summary>The number of failed attempts to send the batch in this session.</summary>
    [JsonIgnore]
    public int FailedSendCount;

    /// <summary>
    /// Throws a KeyNotFoundException if user_id, app, version or sessionId is missing from the
    /// properties, while a null value becomes an empty string. Only advertising_id may be absent.
    /// </summary>
    public static AnalyticsEventBatch Create(IReadOnlyDictionary<string, object?> sessionProperties)
    {
        var batch = new AnalyticsEventBatch
        {
            user_id = $"{sessionProperties["user_id"]}",
            app = $"{sessionProperties["app"]}",
            version = $"{sessionProperties["version"]}",
            session_id = $"{sessionProperties["sessionId"]}",
            advertising_id = sessionProperties.GetValueOrDefault("advertising_id", "")?.ToString(),
            os = Device.OperatingSystem.Split(' ')[0],
            os_version = Device.OperatingSystem,
            device_model = Device.Model,
            device_brand = Device.Model.Split(' ')[0],
            device_type = "Desktop",
            device_language = Device.Language,
        };
        // Has to follow the initializer, because the id is built from user_id.
        batch.SetTimestampAndBatchId(TimeCorrectionService.GetCorrectedOrDeviceTimeMillis());
        return batch;
    }

    /// <summary>
    /// For user "u7" and timestamp 1700000000000 the id is "u7_1700000000000", so the same user and
    /// timestamp give the same id again.
    /// </summary>
    public void SetTimestampAndBatchId(long timestamp)
    {
        ConfigLogger.Log($"setting batch ts to {timestamp} | old ts: {batch_ts}");
        batch_ts = timestamp;
        batch_id = $"{user_id}_{timestamp}";
    }
}
