namespace RibbonRoom;

// The player's analytics data, install data and tester status.
public static partial class ConfigClient
{
    public const string AnalyticsSaveKey = "AnalyticsController";

    public static AnalyticsSaveData? AnalyticsSaveData { get; set; }

    public static void InitializeAnalyticsSaveData()
    {
        var saved = JsonUtils.LoadSave<AnalyticsSaveData>(AnalyticsSaveKey);
        var isFirstSession = saved is null;
        var analytics = saved ?? new(new DeviceIdsEntity(Device.Id));
        AnalyticsSaveData = analytics;
        analytics.AddMissingExperimentNamespaces();
        if (isFirstSession)
            LogManager.Log("Device ID: " + Device.Id);
        var isNewSession = isFirstSession || !RestartTransition.IsProgramSessionContinued;
        if (isNewSession)
        {
            analytics.IsFirstSession = isFirstSession;
            analytics.StartSessionAndGetPreviousStartMs();
        }
        ExperimentAssignmentHashReporter = new(analytics.NamespaceEntity!);
        LogManager.LogAlways("Tester ID: " + analytics.IdentifierEntity.ADID);
        LogManager.LogAlways("PlayDayCount: " + analytics.PlayDayCount);
    }

    /// <param name="canWaitForOtherChanges">See <see cref="QueuedSaveWriter.QueueSave"/>.</param>
    public static void WriteAnalyticsSaveData(bool canWaitForOtherChanges = false)
    {
        if (AnalyticsSaveData is not null)
            QueuedSaveWriter.Instance?.QueueSave(AnalyticsSaveKey, AnalyticsSaveData, canWaitForOtherChanges);
    }

    public static int GetPlayDayCount()
    {
        if (AnalyticsSaveData is null)
            LogManager.LogWarning("PlayDayCount value not found. Default used.");
        return AnalyticsSaveData?.PlayDayCount ?? 1;
    }

    public static string GetInstallVersion() => GetInstallVersion(CurrentGame.Player);

    public static long GetInstallTimeMs() => GetInstallTimeMs(CurrentGame.Player);

    public static void CopyInstallDataToSave(PlayerSave? playerSave)
    {
        if (playerSave is null)
            return;
        playerSave.Platform = GeneralUtils.GetPlatformName();
        playerSave.InstallVersion = GetInstallVersion(playerSave);
        playerSave.InstallDate = GetInstallTimeMs(playerSave);
    }

    public static void SetSessionUserAttributes()
    {
        var inactiveDays = Math.Max(
            0,
            (DateUtils.GetCurrentUnixMilliseconds() - LastSessionTimes.GetLastKnownGameTime()) / DateUtils.MsPerDay
        );
        UserAttributes.SetSessionAttributes(GetInstallVersion(), App.Version, GetInstallTimeMs(), (int)inactiveDays);
    }

    /// <summary>Copies the data about the player's installation from the save to the attributes for config rules.</summary>
    public static void CopyInstallDataToUserAttributes() =>
        UserAttributes.SetAttributes(
            new()
            {
                [UserAttributes.INSTALL_VERSION] = UserAttributes.ConvertVersionToInt(GetInstallVersion()),
                [UserAttributes.INSTALL_DATE] = GetInstallTimeMs(),
                [UserAttributes.PLATFORM] = GeneralUtils.GetPlatformName(),
            }
        );

    public static bool IsTester() =>
        RemoteConfigEngine.GetInstance() is not null && (IsTesterInDeveloperMode || AnalyticsSaveData is { IsTester: true });

    /// <summary>
    /// True if the game runs in developer mode, which makes every player a tester. False in builds in which gems cost real money.
    /// </summary>
    public static bool IsTesterInDeveloperMode => App.IsDeveloperMode && IAPController.PlatformPaymentStoreFactory is null;

    /// <summary>Updates the tester status, and enables the log of the config engine only for testers.</summary>
    public static void UpdateTesterStatusAndLogging()
    {
        if (AnalyticsSaveData?.IdentifierEntity is not { } identifier)
            return;
        UpdateTesterStatus(identifier.ADID);
        ConfigLogger.SetLoggingEnabled(IsTester());
    }

    public static void UpdateTesterStatus(string? advertisingId)
    {
        if (AnalyticsSaveData is null || string.IsNullOrWhiteSpace(advertisingId))
            return;
        // The list of testers is unknown until the cache is loaded.
        if (RemoteConfigEngine.GetInstance()?.IsConfigCacheLoaded() == false)
            return;
        var isTester = RemoteFeatures.Testers.Value.IsTester(advertisingId);
        UserAttributes.SetAttribute(CustomUserAttributeNames.IsTester, isTester);
        if (isTester != AnalyticsSaveData.IsTester)
        {
            AnalyticsSaveData.SaveTesterStatus(isTester);
            GameRoot.Instance?.BackendAccountController.ReportTesterStatus().FireAndForget();
        }
        WriteAnalyticsSaveData();
    }

    public static void SetAdvertisingId(string? advertisingId)
    {
        if (
            AnalyticsSaveData is null
            || string.IsNullOrWhiteSpace(advertisingId)
            || advertisingId == AnalyticsSaveData.IdentifierEntity.ADID
        )
            return;
        LogManager.LogAlways("Tester ID: " + advertisingId);
        UserAttributes.SetAttribute(UserAttributes.IDFA, advertisingId);
        AnalyticsSaveData.IdentifierEntity.SetAdvertisingID(advertisingId);
        UpdateTesterStatusAndLogging();
    }

    private static string GetInstallVersion(PlayerSave? player) =>
        new[] { player?.InstallVersion, AnalyticsSaveData?.FirstAppOpenVersion }.FirstOrDefault(v => Version.TryParse(v, out _))
        ?? App.Version;

    private static long GetInstallTimeMs(PlayerSave? player) =>
        player is { InstallDate: > 0 } ? player.InstallDate
        : AnalyticsSaveData is { FirstSessionStart: > 0 } ? AnalyticsSaveData.FirstSessionStart
        : DateUtils.GetCurrentUnixMilliseconds();
}
