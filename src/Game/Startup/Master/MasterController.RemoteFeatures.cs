using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Gives the player's attributes to the remote configuration, and activates the features that it returns.
public sealed partial class MasterController
{
    private const int VersionWithSavedEntryLevel = 400;

    /// <summary>The player's purchases and ad revenue so far, in cents.</summary>
    public int LifetimeValueCents =>
        (_boardEntity?.Meta.GetTotalSpentCents() ?? 0) + (ConfigClient.AnalyticsEntity?.GetTotalAdRevenue() ?? 0);

    private async Task SetAttributesAndActivateFeatures(BoardEntity? boardEntity, string? country)
    {
        UserAttributes.SetCountry(country);
        UserAttributes.SetAttributes(CreatePlayerAttributes(boardEntity, ConfigClient.AnalyticsEntity!));

        var waitStart = DateUtils.GetCurrentUnixMilliseconds();
        await Async.WaitUntil(() => ConfigEngine.GetInstance()?.IsCacheLoaded() == true, DestroyToken);
        LogManager.Log("Vesk Cached Features Wait MS: " + (DateUtils.GetCurrentUnixMilliseconds() - waitStart));

        ConfigClient.UpdateTesterStatusFromSavedId();
        if (ConfigClient.IsTester())
            BackgroundJobs.Run(Localizer.LogMissingTexts).FireAndForget();
        SetCalendarAttributes();
        RemoteFeatures.ActivateFeatures(printsFeatures: true);
        MasterFeatureHandler.InitializeItemChainManager(_boardEntity);
        MasterFeatureHandler.InitializeGeneratedTaskHandler();
        await RemoteFeatures.UpdateBalanceAndPlayerProgress();
        ConfigClient.ReportEnteredExperiments();
        LogManager.LogAlways("Vesk ActivateFeatures completed in game start");
        ConfigClient.UpdateTesterStatusFromSavedId();
        ConfigClient.ExperimentNamespaceReporter?.ReportChangedPositions();
        EventBus<SplashScreenEvents.FeaturesActivated>.Raise(new());
    }

    // Logs errors instead of throwing, because item chains and tasks must still be set up after this call.
    private static void SetCalendarAttributes()
    {
        try
        {
            MasterFeatureHandler.SetCalendarAttributes(
                ConfigClient.GetFeatureValue<FeatureCalendarConfig>(RemoteFeatures.FeatureCalendar.Key, evaluateAgain: true),
                DateUtils.GetCurrentUnixMilliseconds()
            );
        }
        catch (Exception e)
        {
            LogManager.LogFailure("Calendar Vesk attribute pre-set failed", e);
        }
    }

    private Dictionary<string, JToken?> CreatePlayerAttributes(BoardEntity? boardEntity, AnalyticsEntity analytics)
    {
        var user = boardEntity?.User;
        var meta = boardEntity?.Meta;
        var history = boardEntity == null ? null : analytics;
        var deviceScore = user == null ? DeviceTierDetector.GetDeviceScore() : UpdateDeviceScore(user);
        var energyChangePercent = user == null ? 0 : SaveEnergyAndGetChangePercent(user, analytics);
        var versionEntryLevel = GetOrSavePlayerLevelAtVersion4Start(boardEntity);
        int GetBoosterCount(BoosterType type) => user?.Boosters.ElementAtOrDefault((int)type - 1)?.BoosterCount ?? 0;

        return new()
        {
            [UserAttributes.LEVEL] = user?.Level ?? 1,
            [CustomAttributes.KeyMetaLevel] = meta?.MetaLevel ?? 1,
            [CustomAttributes.CompletedTaskMax] = boardEntity?.BoardTask?.GetMaxCompletedTaskNo() ?? 0,
            [CustomAttributes.GemBalance] = user?.Gem ?? 0,
            [CustomAttributes.CoinBalance] = user?.Coin ?? 0,
            [CustomAttributes.EnergyBalance] = user?.Energy ?? 0,
            [CustomAttributes.EnergyChange] = energyChangePercent,
            [CustomAttributes.BoosterBalanceAxe] = GetBoosterCount(BoosterType.Axe),
            [CustomAttributes.BoosterBalanceWand] = GetBoosterCount(BoosterType.Wand),
            [CustomAttributes.BoosterBalanceCharger] = GetBoosterCount(BoosterType.Charger),
            [CustomAttributes.BoosterBalanceDart] = GetBoosterCount(BoosterType.Dart),
            [CustomAttributes.BoosterBalanceTotal] = user?.GetTotalBoosterCount() ?? 0,
            [CustomAttributes.IsPayer] = meta?.HasAnyPurchase() ?? false,
            [CustomAttributes.LargestPayment] = meta?.FindLargestPurchase()?.PriceCent ?? 0,
            [CustomAttributes.LatestPayment] = meta?.FindLatestPurchase()?.GetProductId() ?? "",
            [CustomAttributes.LTV] = boardEntity == null ? 0 : LifetimeValueCents,
            [CustomAttributes.AdRevenue] = history?.GetTotalAdRevenue() ?? 0,
            [CustomAttributes.IAPRevenue] = meta?.GetTotalSpentCents() ?? 0,
            [CustomAttributes.AvgSessionLength] = history?.AvgSessionLength ?? 0,
            [CustomAttributes.AvgDailyPlaytime] = history?.AvgDailyPlaytime ?? 0,
            [CustomAttributes.CountMetaTasks] = meta?.GetCompletedTaskCount() ?? 0,
            [CustomAttributes.LocalAbTestGroup] = OnlineLogicAbController.OnlineLogicAbGroupValue,
            [CustomAttributes.v400EntryLevel] = versionEntryLevel,
            [CustomAttributes.DeviceScore] = deviceScore,
            [CustomAttributes.DeviceTier] = DeviceTierDetector.GetDeviceTier(deviceScore),
        };
    }

    private static float SaveEnergyAndGetChangePercent(UserEntity user, AnalyticsEntity analytics)
    {
        var previous = analytics.PreviousSessionEnergy;
        analytics.PreviousSessionEnergy = user.Energy;
        return previous == 0 ? 0 : (float)(user.Energy - previous) / previous * 100;
    }

    private static int UpdateDeviceScore(UserEntity user)
    {
        var isSetByTester = ConfigClient.IsTester() && user.DeviceScoreOverridden;
        if (!isSetByTester)
            user.DeviceScore = DeviceTierDetector.GetDeviceScore();
        return user.DeviceScore;
    }

    /// <summary>Returns the player's level at the first start of version 4, or -1 before that version.</summary>
    private int GetOrSavePlayerLevelAtVersion4Start(BoardEntity? boardEntity)
    {
        var entry = boardEntity?.User.VersionEntryLevelList?.Find(known => known.VersionNumber == VersionWithSavedEntryLevel);
        if (entry != null)
            return entry.Level;
        if (UserAttributes.ConvertVersionToInt(App.Version) < VersionWithSavedEntryLevel)
            return -1;
        if (boardEntity == null)
            return 1;

        (boardEntity.User.VersionEntryLevelList ??= []).Add(
            new() { VersionNumber = VersionWithSavedEntryLevel, Level = boardEntity.User.Level }
        );
        SaveBoardEntity(boardEntity);
        return boardEntity.User.Level;
    }
}
