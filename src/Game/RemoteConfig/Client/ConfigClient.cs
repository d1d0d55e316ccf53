namespace RibbonRoom;

/// <summary>The game's door to the remote configuration.</summary>
public static partial class ConfigClient
{
    public const string UnknownCountry = "A1";

    /// <summary>Remote values are live: the start-up has activated the fetched features and applied the rollout.</summary>
    public static bool FeaturesActivated { get; set; }

    /// <summary>A change of balance group has been worked into the player's record.</summary>
    public static bool BalanceRolloutChecked { get; set; }

    public static void Reset()
    {
        BalanceRolloutChecked = false;
        FeaturesActivated = false;
        AnalyticsEntity = null;
    }

    /// <summary>Creates the engine in place of any earlier one. Its cache and the built-in balance load in the background.</summary>
    public static void InitializeConfig()
    {
        LocalConfigService.Start();
        var context = new Context
        {
            ExperimentTrackingCallback = ExperimentTrackingCallback,
            ForcedValueTrackingCallback = FeatureValueTrackingCallback,
            Completion = RemoteFeatures.Complete,
            Read = RemoteFeatures.Read,
            StaticFeatures = BalanceHandler.InitializeDefaultBalanceFeature(),
        };
        var timeoutMs = int.TryParse(Settings.Get("VeskTimeout"), out var set) && set >= 1 ? set : MasterController.MasterInitTimeoutMs();
        var userId = AnalyticsEntity?.IdentifierEntity.DeviceID ?? Device.Id;

        ForgetOtherEnvironment();
        ConfigEngine.Destroy();
        var engine = ConfigEngine.Init(
            ActiveDomain,
            ActiveClientKey,
            userId,
            context,
            useLocalCalculatedFetch: true,
            Math.Max(1, timeoutMs / 1000)
        );
        engine.OnConfigRestClientResult += ArrangeResponseEvents;
        SetInitAttributes();
        ArrangeTesterStatusWithIDFA();
    }

    /// <summary>The start-up fetch: asks what has changed and fetches only that. The callback is called exactly once.</summary>
    public static void GetFeaturesPartial(Action<IReadOnlyDictionary<string, Feature>?> result)
    {
        if (ConfigEngine.GetInstance() is { } engine)
            engine.GetFeaturesOptimized(Timed(result), GetDecryptionKey(), useEncryptedFeatures: true);
        else
            result(null);
    }

    /// <summary>The record under a key of <see cref="RemoteFeatures"/>, shared by all readers; null before the engine exists.</summary>
    public static T? GetFeatureValue<T>(string key, bool calculateFeatureValues = false) =>
        ConfigEngine.GetFeatureValueInternal<T>(key, calculateFeatureValues, writeDisc: true);

    private static Action<IReadOnlyDictionary<string, Feature>?> Timed(Action<IReadOnlyDictionary<string, Feature>?> result)
    {
        var started = ConfigUtils.CurrentMillisecond();
        return features =>
        {
            LogManager.LogToAll($"GetFeatures fetched. Vesk response time: {ConfigUtils.CurrentMillisecond() - started}");
            result(features);
        };
    }

    private static void ArrangeResponseEvents(bool success, bool isLocal)
    {
        if (success)
            EventBus<ReportEvent.ConfigFetchSuccessful>.Raise(new(isLocal));
    }
}
