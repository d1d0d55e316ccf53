namespace VevazAzovaz.RemoteConfig;

/// <summary>The game's door to the remote configuration.</summary>
public static partial class VeskClient
{
    public const string UnknownCountry = "A1";

    /// <summary>Remote values are live: the start-up has activated the fetched features and applied the rollout.</summary>
    public static bool FeaturesActivated { get; set; }

    /// <summary>
    /// The service has spoken, in this run or in an earlier one. Until then most features are off, and what they left in the record waits.
    /// </summary>
    public static bool IsConfigurationKnown => Vesk.GetInstance() is { HoldsFetchedFeatures: true };

    /// <summary>A change of balance group has been worked into the player's record.</summary>
    public static bool BalanceRolloutChecked { get; set; }

    public static void Reset()
    {
        BalanceRolloutChecked = false;
        FeaturesActivated = false;
        AnalyticsEntity = null;
    }

    /// <summary>Creates the engine in place of any earlier one. Its cache and the built-in balance load in the background.</summary>
    public static void InitializeVesk()
    {
        LocalConfigService.Start();
        var context = new Context
        {
            ExperimentTrackingCallback = ExperimentTrackingCallback,
            ForcedValueTrackingCallback = FeatureValueTrackingCallback,
            Completion = Features.Complete,
            StaticFeatures = VeskBalanceHandler.InitializeDefaultBalanceFeature(),
        };
        var timeoutMs = int.TryParse(Settings.Get("VeskTimeout"), out var set) && set >= 1 ? set : MasterController.MasterInitTimeoutMs();
        var userId = AnalyticsEntity?.IdentifierEntity.DeviceID ?? Device.Id;

        ForgetOtherEnvironment();
        Vesk.Destroy();
        var vesk = Vesk.Init(ActiveDomain, ActiveClientKey, userId, context, useLocalCalculatedFetch: true, Math.Max(1, timeoutMs / 1000));
        vesk.OnVeskRestClientResult += ArrangeVeskResponseEvents;
        SetInitAttributes();
        ArrangeTesterStatusWithIDFA();
    }

    /// <summary>The start-up fetch: asks what has changed and fetches only that. The callback is called exactly once.</summary>
    public static void GetFeaturesPartial(Action<IReadOnlyDictionary<string, Feature>?> result)
    {
        if (Vesk.GetInstance() is { } vesk)
            vesk.GetFeaturesOptimized(Timed(result), GetDecryptionKey(), true);
        else
            result(null);
    }

    /// <summary>Fetches every feature that the game knows, changed or not.</summary>
    public static void GetFeatures(Action<IReadOnlyDictionary<string, Feature>?> result)
    {
        if (Vesk.GetInstance() is { } vesk)
            vesk.GetFeatures(Timed(result), GetBase64EncodedFeatureList(), GetDecryptionKey(), true);
        else
            result(null);
    }

    public static string? GetBase64EncodedFeatureList() => Vesk.GetBase64EncodedFeatureList(Features.StaticFeatures.Keys);

    /// <summary>The record under a key of <see cref="Features"/>, shared by all readers; null before the engine exists.</summary>
    public static T? GetFeatureValue<T>(string key, bool calculateFeatureValues = false) =>
        Vesk.GetFeatureValueInternal<T>(key, calculateFeatureValues, writeDisc: true);

    private static Action<IReadOnlyDictionary<string, Feature>?> Timed(Action<IReadOnlyDictionary<string, Feature>?> result)
    {
        var started = VeskUtils.CurrentMillisecond();
        return features =>
        {
            LogManager.LogAll($"GetFeatures fetched. Vesk response time: {VeskUtils.CurrentMillisecond() - started}");
            result(features);
        };
    }

    private static void ArrangeVeskResponseEvents(bool success, bool isLocal)
    {
        if (success)
            EventBus<FirebaseEvent.VeskConfigFetchSuccessful>.Raise(new(isLocal));
    }
}
