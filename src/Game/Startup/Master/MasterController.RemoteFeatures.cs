/*
 * Describes the player to the remote configuration and then switches on the features chosen for
 * that player. SetAttributesAndActivateFeatures runs the whole sequence: it sets the attributes,
 * waits for the configuration cache, activates the features, sets up item chains and tasks, adapts
 * the balance and announces the end. The helper methods compute single attributes, and some of
 * them also write to the save or the analytics data, so building the attributes changes state.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Gives the player's attributes to the remote configuration, and activates the features that it returns.
public sealed partial class MasterController
{
    /// <summary>
    /// Uses the scale of ConvertVersionToInt. It is also stored in the save as the entry's key, so
    /// with another number the entries already saved would no longer be found.
    /// </summary>
    private const int Version4Number = 400;

    /// <summary>The player's purchases and ad revenue so far, in cents.</summary>
    public int LifetimeValueCents =>
        (_boardEntity?.Meta.GetTotalSpentCents() ?? 0) + (ConfigClient.AnalyticsSaveData?.GetTotalAdRevenue() ?? 0);

    /// <summary>
    /// The order matters: attributes come before activation, and the item chains and task handler
    /// come after it.
    /// </summary>
    private async Task SetAttributesAndActivateFeatures(string? country)
    {
        UserAttributes.SetCountry(country);
        UserAttributes.SetAttributes(CreatePlayerAttributes(_boardEntity, ConfigClient.AnalyticsSaveData!));

        var waitStart = DateUtils.GetCurrentUnixMilliseconds();
        // An engine that does not exist yet counts as not loaded. DestroyToken ends the wait if
        // the controller is destroyed.
        await Async.WaitUntil(() => ConfigEngine.GetInstance()?.IsCacheLoaded() == true, DestroyToken);
        LogManager.Log("Vesk Cached Features Wait MS: " + (DateUtils.GetCurrentUnixMilliseconds() - waitStart));

        // Must come before the IsTester check below, which reads the status updated here.
        ConfigClient.UpdateTesterStatusFromSavedId();
        if (ConfigClient.IsTester())
            BackgroundJobs.Run(Localizer.LogMissingTexts).FireAndForget();
        // Sets the attributes that come from the calendar while they can still count for the
        // activation that follows.
        SetCalendarAttributes();
        RemoteFeatures.ActivateFeatures(printsFeatures: true);
        FeatureManager.InitializeItemChainManager(_boardEntity);
        FeatureManager.InitializeGeneratedTaskHandler();
        await RemoteFeatures.UpdateBalanceAndAdaptProgress();
        ConfigClient.ReportEnteredExperiments();
        LogManager.LogAlways("Vesk ActivateFeatures completed in game start");
        // Updates the tester status a second time, because the activated features may contain another list of testers.
        ConfigClient.UpdateTesterStatusFromSavedId();
        ConfigClient.ExperimentNamespaceReporter?.ReportChangedNamespacePositions();
        // Raised last, so receivers find the item chains, the tasks and the adapted balance in
        // place.
        EventBus<SplashScreenEvents.FeaturesActivated>.Raise(new());
    }

    // Logs errors instead of throwing, because item chains and tasks must still be set up after this call.
    private static void SetCalendarAttributes()
    {
        try
        {
            FeatureManager.SetPlayerAttributesFromCalendar(
                ConfigClient.GetFeatureValue<FeatureCalendarConfig>(RemoteFeatures.FeatureCalendar.Key, evaluateAgain: true),
                DateUtils.GetCurrentUnixMilliseconds()
            );
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("Calendar Vesk attribute pre-set failed", e);
        }
    }

    /// <summary>
    /// Without a save, the result describes a new player: level 1, meta level 1, no purchases and
    /// zero balances. LifetimeValueCents reads the _boardEntity field and not the parameter, so
    /// both should be the same save.
    /// </summary>
    private Dictionary<string, JToken?> CreatePlayerAttributes(BoardEntity? boardEntity, AnalyticsSaveData analytics)
    {
        var user = boardEntity?.User;
        var meta = boardEntity?.Meta;
        // Without a save, the stored analytics are left out too, so ad revenue and play times are
        // sent as 0.
        var history = boardEntity == null ? null : analytics;
        var deviceScore = user == null ? DeviceTierDetector.GetDeviceScore() : UpdateDeviceScore(user);
        var energyChangePercent = user == null ? 0 : SaveEnergyAndGetChangePercent(user, analytics);
        var versionEntryLevel = GetOrSavePlayerLevelAtVersion4Start(boardEntity);
        // Booster types count from 1 and the list from 0, so type 3 is read at index 2. A type
        // beyond the end of the list counts as 0.
        int GetBoosterCount(BoosterType type) => user?.Boosters.ElementAtOrDefault((int)type - 1)?.BoosterCount ?? 0;

        return new()
        {
            [UserAttributes.LEVEL] = user?.Level ?? 1,
            [CustomUserAttributes.MetaLevel] = meta?.MetaLevel ?? 1,
            [CustomUserAttributes.MaxCompletedTaskNo] = boardEntity?.BoardTask?.GetMaxCompletedTaskNo() ?? 0,
            [CustomUserAttributes.GemBalance] = user?.Gem ?? 0,
            [CustomUserAttributes.CoinBalance] = user?.Coin ?? 0,
            [CustomUserAttributes.EnergyBalance] = user?.Energy ?? 0,
            [CustomUserAttributes.EnergyChange] = energyChangePercent,
            [CustomUserAttributes.AxeBoosterCount] = GetBoosterCount(BoosterType.Axe),
            [CustomUserAttributes.WandBoosterCount] = GetBoosterCount(BoosterType.Wand),
            [CustomUserAttributes.ChargerBoosterCount] = GetBoosterCount(BoosterType.Charger),
            [CustomUserAttributes.DartBoosterCount] = GetBoosterCount(BoosterType.Dart),
            [CustomUserAttributes.TotalBoosterCount] = user?.GetTotalBoosterCount() ?? 0,
            [CustomUserAttributes.IsPayer] = meta?.HasAnyPurchase() ?? false,
            [CustomUserAttributes.LargestPayment] = meta?.FindLargestPurchase()?.PriceCent ?? 0,
            [CustomUserAttributes.LatestPayment] = meta?.FindLatestPurchase()?.GetProductId() ?? "",
            [CustomUserAttributes.LifetimeValue] = boardEntity == null ? 0 : LifetimeValueCents,
            [CustomUserAttributes.AdRevenue] = history?.GetTotalAdRevenue() ?? 0,
            [CustomUserAttributes.IAPRevenue] = meta?.GetTotalSpentCents() ?? 0,
            [CustomUserAttributes.AvgSessionLength] = history?.AvgSessionLength ?? 0,
            [CustomUserAttributes.AvgDailyPlaytime] = history?.AvgDailyPlaytime ?? 0,
            [CustomUserAttributes.CompletedMetaTaskCount] = meta?.GetCompletedMetaTaskCount() ?? 0,
            [CustomUserAttributes.LocalAbTestGroup] = ExperimentGroup.GroupValue,
            [CustomUserAttributes.PlayerLevelAtVersion400] = versionEntryLevel,
            [CustomUserAttributes.DeviceScore] = deviceScore,
            [CustomUserAttributes.DeviceTier] = DeviceTierDetector.GetDeviceTier(deviceScore),
        };
    }

    /// <summary>
    /// Going from 80 to 100 energy gives 25, and from 100 to 40 gives -60. Call this once per
    /// start, because a second call would compare the energy with itself and return 0.
    /// </summary>
    private static float SaveEnergyAndGetChangePercent(UserEntity user, AnalyticsSaveData analytics)
    {
        var previous = analytics.PreviousSessionEnergy;
        analytics.PreviousSessionEnergy = user.Energy;
        // A previous value of 0 returns 0 to avoid dividing by zero. The cast to float comes
        // before the division, which would otherwise drop the fraction.
        return previous == 0 ? 0 : (float)(user.Energy - previous) / previous * 100;
    }

    private static int UpdateDeviceScore(UserEntity user)
    {
        // A score set by hand is kept only while the player is a tester. For others it is measured
        // again and overwritten at each call.
        var isSetByTester = ConfigClient.IsTester() && user.DeviceScoreOverridden;
        if (!isSetByTester)
            user.DeviceScore = DeviceTierDetector.GetDeviceScore();
        return user.DeviceScore;
    }

    /// <summary>Returns the player's level at the first start of version 4, or -1 before that version.</summary>
    private int GetOrSavePlayerLevelAtVersion4Start(BoardEntity? boardEntity)
    {
        // The first recorded level stays fixed. A player recorded at level 23 still gets 23 after
        // reaching level 40.
        var entry = boardEntity?.User.VersionEntryLevelList?.Find(known => known.VersionNumber == Version4Number);
        if (entry != null)
            return entry.Level;
        if (UserAttributes.ConvertVersionToInt(App.Version) < Version4Number)
            return -1;
        // Returns a new player's level but stores nothing, so the entry is added by a later call
        // that has a save.
        if (boardEntity == null)
            return 1;

        (boardEntity.User.VersionEntryLevelList ??= []).Add(new() { VersionNumber = Version4Number, Level = boardEntity.User.Level });
        // Without this request, the entry could be lost on exit, and the next start would record a
        // possibly higher level.
        QueueSaveToDisk(boardEntity);
        return boardEntity.User.Level;
    }
}
