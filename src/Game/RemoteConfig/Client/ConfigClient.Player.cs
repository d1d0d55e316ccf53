/*
 * Keeps the analytics entity of the player and derives install data, session attributes and tester
 * status from it. InitializeAnalyticsEntity loads or creates the entity and has to run first,
 * since most other methods do nothing or use fallbacks while it is null. A new advertising id goes
 * through SetAdvertisingId to UpdateTesterStatusFromSavedId and UpdateTesterStatus, which looks
 * the id up in the tester list and queues a save. The install getters prefer the player's save,
 * then the analytics entity, then a current value.
 */
namespace RibbonRoom;

// The player's analytics data, install data and tester status.
public static partial class ConfigClient
{
    public const string AnalyticsStoreKey = "AnalyticsController";

    /// <summary>
    /// 24 × 60 × 60 × 1000 milliseconds.
    /// </summary>
    private const long MsPerDay = 86_400_000;

    public static AnalyticsEntity? AnalyticsEntity { get; set; }

    public static void InitializeAnalyticsEntity()
    {
        var saved = JsonUtils.LoadSave<AnalyticsEntity>(AnalyticsStoreKey);
        var isFirstSession = saved is null;
        var analytics = saved ?? new(new IdentifierEntity(Device.Id));
        AnalyticsEntity = analytics;
        analytics.AddMissingEntities();
        if (isFirstSession)
            LogManager.Log("Device ID: " + Device.Id);
        // A restart within the same session skips this block. Otherwise it would start another
        // session, and it would set IsFirstSession to false as soon as a save from the first run
        // exists.
        if (isFirstSession || !RestartState.IsSameSession)
        {
            analytics.IsFirstSession = isFirstSession;
            analytics.StartSessionAndGetPreviousStart();
        }
        ExperimentNamespaceReporter = new(analytics.NamespaceEntity!);
        LogManager.LogAlways("Tester ID: " + analytics.IdentifierEntity.ADID);
        LogManager.LogAlways("PlayDayCount: " + analytics.PlayDayCount);
    }

    /// <param name="canWait">See <see cref="SaveWorker.QueueSave"/>.</param>
    public static void SaveAnalyticsEntity(bool canWait = false)
    {
        if (AnalyticsEntity is not null)
            SaveWorker.Instance?.QueueSave(AnalyticsStoreKey, AnalyticsEntity, canWait);
    }

    public static int GetPlayDayCount()
    {
        if (AnalyticsEntity is null)
            LogManager.LogWarning("PlayDayCount value not found. Default used.");
        // Day 1 is the fallback, so callers get a usable day number even before the entity is
        // loaded.
        return AnalyticsEntity?.PlayDayCount ?? 1;
    }

    public static string GetInstallVersion() => FindInstallVersion(CurrentGame.Player);

    public static long GetInstallTimeMs() => FindInstallTimeMs(CurrentGame.Player);

    /// <summary>
    /// Values that are already valid in the entity stay as they are, because both Find methods look
    /// at the passed entity first. Calling this repeatedly is therefore harmless once they are
    /// filled.
    /// </summary>
    public static void UpdateInstallData(BoardEntity? boardEntity)
    {
        if (boardEntity is null)
            return;
        boardEntity.Platform = GeneralUtils.GetPlatformName();
        boardEntity.InstallVersion = FindInstallVersion(boardEntity);
        boardEntity.InstallDate = FindInstallTimeMs(boardEntity);
    }

    public static void SetSessionAttributes()
    {
        // The division drops partial days, so 36 hours of absence (129,600,000 ms) give 1. The
        // lower bound of 0 covers a device clock that is behind the last known game time.
        var inactiveDays = Math.Max(0, (DateUtils.GetCurrentUnixMilliseconds() - AbsenceTimes.GetLastKnownGameTime()) / MsPerDay);
        UserAttributes.SetSessionAttributes(GetInstallVersion(), App.Version, GetInstallTimeMs(), (int)inactiveDays);
    }

    /// <summary>Updates the install attributes, because a save from the backend may be older than this installation.</summary>
    public static void SetInstallAttributesFromSave() =>
        UserAttributes.SetAttributes(
            new()
            {
                [UserAttributes.INSTALL_VERSION] = UserAttributes.ConvertVersionToInt(GetInstallVersion()),
                [UserAttributes.INSTALL_DATE] = GetInstallTimeMs(),
                [UserAttributes.PLATFORM] = GeneralUtils.GetPlatformName(),
            }
        );

    /// <summary>
    /// Without a config engine nobody counts as a tester, not even in developer mode.
    /// </summary>
    public static bool IsTester() => ConfigEngine.GetInstance() is not null && (IsDeveloperTester || AnalyticsEntity is { IsTester: true });

    /// <summary>
    /// True if the developer mode makes the player a tester. Anybody can start the game with --developer, so it doesn't count in builds
    /// where gems cost real money.
    /// </summary>
    public static bool IsDeveloperTester => App.IsDeveloperMode && IAPController.PlatformStoreFactory is null;

    /// <summary>Updates the tester status and returns the advertising id that was used for it.</summary>
    public static string UpdateTesterStatusFromSavedId()
    {
        if (AnalyticsEntity?.IdentifierEntity is not { } identifier)
            return "";
        UpdateTesterStatus(identifier.ADID);
        ConfigLogger.SetLoggingEnabled(IsTester());
        return identifier.ADID ?? "";
    }

    /// <summary>
    /// An empty id leaves the earlier status untouched instead of clearing it. If there is no
    /// engine at all, the cache check compares null with false, which doesn't match, so the method
    /// continues.
    /// </summary>
    public static void UpdateTesterStatus(string? advertisingId)
    {
        if (AnalyticsEntity is null || string.IsNullOrWhiteSpace(advertisingId))
            return;
        // The list of testers is unknown until the cache is loaded.
        if (ConfigEngine.GetInstance()?.IsCacheLoaded() == false)
            return;
        var isTester = RemoteFeatures.Testers.Value.IsTester(advertisingId);
        UserAttributes.SetAttribute(CustomAttributes.IsTester, isTester);
        // The leaderboard is told only about a change, and the call isn't awaited. The attribute
        // above and the save below are written in either case.
        if (isTester != AnalyticsEntity.IsTester)
        {
            AnalyticsEntity.SetIsTester(isTester);
            MasterController.Instance?.LeaderboardController.UpdateTesterStatus().FireAndForget();
        }
        SaveAnalyticsEntity();
    }

    public static void SetAdvertisingId(string? advertisingId)
    {
        if (AnalyticsEntity is null || string.IsNullOrWhiteSpace(advertisingId) || advertisingId == AnalyticsEntity.IdentifierEntity.ADID)
            return;
        LogManager.LogAlways("Tester ID: " + advertisingId);
        UserAttributes.SetAttribute(UserAttributes.IDFA, advertisingId);
        // The id must be stored before the next call, which reads it back from the entity to look
        // up the tester status.
        AnalyticsEntity.IdentifierEntity.SetAdvertisingID(advertisingId);
        UpdateTesterStatusFromSavedId();
    }

    /// <summary>
    /// Picks the first candidate that parses as a version. Version.TryParse needs at least two
    /// parts, so "1.2" is accepted, while "12", an empty text or null falls through to the next
    /// candidate and finally to the running app's version.
    /// </summary>
    private static string FindInstallVersion(BoardEntity? player) =>
        new[] { player?.InstallVersion, AnalyticsEntity?.FirstAppOpenVersion }.FirstOrDefault(v => Version.TryParse(v, out _))
        ?? App.Version;

    /// <summary>
    /// A time of 0 or less counts as unknown. The last fallback is the current time, so without
    /// stored data the result differs from call to call.
    /// </summary>
    private static long FindInstallTimeMs(BoardEntity? player) =>
        player is { InstallDate: > 0 } ? player.InstallDate
        : AnalyticsEntity is { FirstSessionStart: > 0 } ? AnalyticsEntity.FirstSessionStart
        : DateUtils.GetCurrentUnixMilliseconds();
}
