using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Tells the remote configuration who the player is, and makes its answers live.
public sealed partial class MasterController
{
    private const int EntryVersion = 400;

    /// <summary>What the player has brought in so far, in cents.</summary>
    public int LTV => (_boardEntity?.Meta.GetInAppPurchases() ?? 0) + (ConfigClient.AnalyticsEntity?.GetTotalAdRevenue() ?? 0);

    private async Task SetAttributesAndCalculateFeatures(BoardEntity? boardEntity, string? country)
    {
        UserAttributes.SetCountry(country);
        UserAttributes.SetAttributes(DescribePlayer(boardEntity, ConfigClient.AnalyticsEntity!));

        var waitStart = DateUtils.CurrentMillisecond();
        await Async.Until(() => ConfigEngine.GetInstance()?.IsCachedFeaturesInitialize() == true, Life);
        LogManager.Log("Vesk Cached Features Wait MS: " + (DateUtils.CurrentMillisecond() - waitStart));

        ConfigClient.ArrangeTesterStatusWithIDFA();
        if (ConfigClient.IsTester())
            BackgroundJobs.Run(Localizer.LogMissingTexts).Forget();
        SetCalendarAttributes();
        RemoteFeatures.ActivateFeatures(print: true);
        MasterFeatureHandler.InitializeNewSpawnerManager(_boardEntity);
        MasterFeatureHandler.InitializeBoardTaskHandler();
        await RemoteFeatures.ProcessGenericRollout();
        ConfigClient.SendPredefinedAttributeEvent();
        LogManager.LogToAll("Vesk ActivateFeatures completed in game start");
        ConfigClient.ArrangeTesterStatusWithIDFA();
        ConfigClient.NamespaceHandler?.TrySendReports();
        EventBus<SplashScreenEvent.FeaturesActivated>.Raise(new());
    }

    // A broken calendar must not cost the player the chains and tasks that are set up after it.
    private static void SetCalendarAttributes()
    {
        try
        {
            MasterFeatureHandler.SetCalendarAttributes(
                ConfigClient.GetFeatureValue<FeatureCalendarConfig>(RemoteFeatures.FeatureCalendar.Key, calculateFeatureValues: true),
                DateUtils.CurrentMillisecond()
            );
        }
        catch (Exception e)
        {
            LogManager.LogFailure("Calendar Vesk attribute pre-set failed", e);
        }
    }

    private Dictionary<string, JToken?> DescribePlayer(BoardEntity? record, AnalyticsEntity analytics)
    {
        var (user, meta) = (record?.User, record?.Meta);
        var history = record == null ? null : analytics;
        if (user != null && !(ConfigClient.IsTester() && user.DeviceScoreOverridden))
            user.DeviceScore = DeviceTierDetector.GetDeviceScore();
        var deviceScore = user?.DeviceScore ?? DeviceTierDetector.GetDeviceScore();
        int Boosters(BoosterType type) => user?.Boosters.ElementAtOrDefault((int)type - 1)?.BoosterCount ?? 0;

        return new()
        {
            [UserAttributes.LEVEL] = user?.Level ?? 1,
            [CustomAttributes.KeyMetaLevel] = meta?.MetaLevel ?? 1,
            [CustomAttributes.CompletedTaskMax] = record?.BoardTask?.GetMaxCompletedBoardTask() ?? 0,
            [CustomAttributes.GemBalance] = user?.Gem ?? 0,
            [CustomAttributes.CoinBalance] = user?.Coin ?? 0,
            [CustomAttributes.EnergyBalance] = user?.Energy ?? 0,
            [CustomAttributes.EnergyChange] = user == null ? 0 : TakeEnergyChangePercent(user, analytics),
            [CustomAttributes.BoosterBalanceAxe] = Boosters(BoosterType.Axe),
            [CustomAttributes.BoosterBalanceWand] = Boosters(BoosterType.Wand),
            [CustomAttributes.BoosterBalanceCharger] = Boosters(BoosterType.Charger),
            [CustomAttributes.BoosterBalanceDart] = Boosters(BoosterType.Dart),
            [CustomAttributes.BoosterBalanceTotal] = user?.GetTotalBoosterCount() ?? 0,
            [CustomAttributes.IsPayer] = meta?.IsPayer() ?? false,
            [CustomAttributes.LargestPayment] = meta?.GetLargestPurchase()?.PriceCent ?? 0,
            [CustomAttributes.LatestPayment] = meta?.GetLatestPurchase()?.GetPackageID() ?? "",
            [CustomAttributes.LTV] = record == null ? 0 : LTV,
            [CustomAttributes.AdRevenue] = history?.GetTotalAdRevenue() ?? 0,
            [CustomAttributes.IAPRevenue] = meta?.GetInAppPurchases() ?? 0,
            [CustomAttributes.AvgSessionLength] = history?.AvgSessionLength ?? 0,
            [CustomAttributes.AvgDailyPlaytime] = history?.AvgDailyPlaytime ?? 0,
            [CustomAttributes.CountMetaTasks] = meta?.GetNumberOfCompletedMetaTasks() ?? 0,
            [CustomAttributes.LocalAbTestGroup] = OnlineLogicAbController.OnlineLogicAbGroupValue,
            [CustomAttributes.v400EntryLevel] = GetOrNoteEntryLevel(record),
            [CustomAttributes.DeviceScore] = deviceScore,
            [CustomAttributes.DeviceTier] = DeviceTierDetector.GetDeviceTier(deviceScore),
        };
    }

    private static float TakeEnergyChangePercent(UserEntity user, AnalyticsEntity analytics)
    {
        var previous = analytics.PreviousSessionEnergy;
        analytics.PreviousSessionEnergy = user.Energy;
        return previous == 0 ? 0 : (float)(user.Energy - previous) / previous * 100;
    }

    /// <summary>The player's level at the first start of version 4, or -1 before that version.</summary>
    private int GetOrNoteEntryLevel(BoardEntity? record)
    {
        var entry = record?.User.VersionEntryLevelList?.Find(known => known.VersionNumber == EntryVersion);
        if (entry != null)
            return entry.Level;
        if (UserAttributes.ConvertVersionToInt(App.Version) < EntryVersion)
            return -1;
        if (record == null)
            return 1;

        (record.User.VersionEntryLevelList ??= []).Add(new() { VersionNumber = EntryVersion, Level = record.User.Level });
        SaveBoardEntity(record);
        return record.User.Level;
    }
}
