namespace RibbonRoom;

/// <summary>
/// The revenue of one ad, in the format that the ad revenue server expects. The names and the order of the fields must not change.
/// </summary>
public sealed class AdRevenueEvent
{
    /// <summary>The event's id. It stays the same when the event is sent again, so that the server counts the event only once.</summary>
    public string event_id = "";
    public string? network;
    public long ts;
    public string format = "";
    public double revenue;
    public double all_revenue;

    /// <summary>More details about the ad and its revenue, as a JSON object in text form.</summary>
    public string custom_data = "";

    public static AdRevenueEvent CreateFromAdEvent(AdEvent adEvent, AdInfo ad)
    {
        string? Detail(string name) => ad.DetailsForRevenueReport?.GetValueOrDefault(name);
        Dictionary<string, string?> data = new()
        {
            ["currency_code"] = ad.Currency,
            ["precision"] = ad.RevenuePrecision,
            ["ad_unit_id"] = adEvent.AdUnitId,
            ["ad_source_id"] = Detail("ad_source_id"),
            ["ad_source_instance_id"] = Detail("ad_source_instance_id"),
            ["ad_source_name"] = ad.NetworkName == "" ? null : ad.NetworkName,
            ["mediation_group_name"] = Detail("mediation_group_name"),
            ["mediation_ab_test_name"] = Detail("mediation_ab_test_name"),
            ["mediation_ab_test_variant"] = Detail("mediation_ab_test_variant"),
            ["response_id"] = ad.AdId == "" ? null : ad.AdId,
            ["app_version"] = App.Version,
        };
        return new()
        {
            event_id = Rng.CreateGuid().ToString("N"),
            network = ad.NetworkName == "" ? null : ad.NetworkName,
            ts = DateUtils.GetCurrentUnixMilliseconds(),
            format = adEvent.Kind == AdKind.Rewarded ? "reward" : "inter",
            revenue = ad.Revenue,
            all_revenue = ad.Revenue,
            custom_data = JsonConvert.SerializeObject(data.Where(pair => pair.Value is not null).ToDictionary()),
        };
    }
}

/// <summary>A batch of revenue events, with the device that they come from.</summary>
public sealed class ReportAdRevenueRequest(string userID, List<AdRevenueEvent> batch)
{
    public string user_id = userID;

    // The platform on which the game is running. Requests for the remote config always name a phone platform instead.
    public string platform = OperatingSystem.IsAndroid() || OperatingSystem.IsIOS() ? GeneralUtils.GetPlatformName() : "corvane";
    public string package_name = "ribbonroom";
    public string idfa = $"{UserAttributes.Current.GetAttribute(UserAttributes.IDFA)}";
    public string idfv = Device.Id;
    public List<AdRevenueEvent> events = batch;
}
