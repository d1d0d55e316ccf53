namespace RibbonRoom;

// The analytics record, the install data that rules may target, and who is a tester.
public static partial class ConfigClient
{
    public const string ANALYTICS_LABEL = "AnalyticsController";

    private const long DayMs = 86_400_000;

    public static AnalyticsEntity? AnalyticsEntity { get; set; }

    public static void InitializeAnalyticsEntity()
    {
        var stored = JsonUtils.Load<AnalyticsEntity>(ANALYTICS_LABEL);
        var record = AnalyticsEntity = stored ?? new(new IdentifierEntity(Device.Id));
        record.CheckNewEntities();
        if (stored is null)
            LogManager.Log("Device ID: " + Device.Id);
        if (stored is null || !RestartState.IsSameSession)
        {
            record.IsFirstSession = stored is null;
            record.StartSession();
        }
        NamespaceHandler = new(record.NamespaceEntity!);
        LogManager.LogToAll("Tester ID: " + record.IdentifierEntity.ADID);
        LogManager.LogToAll("PlayDayCount: " + record.PlayDayCount);
    }

    /// <param name="canWait">See <see cref="SaveWorker.Save"/>.</param>
    public static void SaveAnalyticsEntity(bool canWait = false)
    {
        if (AnalyticsEntity is not null)
            SaveWorker.Instance?.Save(ANALYTICS_LABEL, AnalyticsEntity, canWait);
    }

    public static int GetPlayDayCount()
    {
        if (AnalyticsEntity is null)
            LogManager.LogWarning("PlayDayCount value not found. Default used.");
        return AnalyticsEntity?.PlayDayCount ?? 1;
    }

    public static string GetInstallVersionOfBoardEntity() => InstallVersionOf(CurrentGame.Player);

    public static long GetInstallDateOfBoardEntity() => InstallDateOf(CurrentGame.Player);

    public static void FillDeviceRelatedData(BoardEntity? boardEntity)
    {
        if (boardEntity is null)
            return;
        boardEntity.Platform = GeneralUtils.GetPlatformName();
        boardEntity.InstallVersion = InstallVersionOf(boardEntity);
        boardEntity.InstallDate = InstallDateOf(boardEntity);
    }

    public static void SetInitAttributes()
    {
        var inactiveDays = Math.Max(0, (DateUtils.CurrentMillisecond() - AbsenceTimes.GetLastKnownGameTime()) / DayMs);
        UserAttributes.SetInitAttributes(GetInstallVersionOfBoardEntity(), App.Version, GetInstallDateOfBoardEntity(), (int)inactiveDays);
    }

    /// <summary>A record that came from the backend may be older than this installation.</summary>
    public static void OverrideInitAttributesViaBoardEntity() =>
        UserAttributes.SetAttributes(
            new()
            {
                [UserAttributes.INSTALL_VERSION] = UserAttributes.ConvertVersionToInt(GetInstallVersionOfBoardEntity()),
                [UserAttributes.INSTALL_DATE] = GetInstallDateOfBoardEntity(),
                [UserAttributes.PLATFORM] = GeneralUtils.GetPlatformName(),
            }
        );

    public static bool IsTester() => ConfigEngine.GetInstance() is not null && (MayDeveloperTest || AnalyticsEntity is { IsTester: true });

    /// <summary>Anybody can write --developer. Where gems cost money, only listed devices may test.</summary>
    public static bool MayDeveloperTest => App.IsDeveloper && IAPController.PlatformStore is null;

    /// <summary>Decides the tester status anew; answers the advertising id it was decided by.</summary>
    public static string ArrangeTesterStatusWithIDFA()
    {
        if (AnalyticsEntity?.IdentifierEntity is not { } identifier)
            return "";
        ArrangeTesterStatus(identifier.ADID);
        ConfigLogger.SetLoggingEnabled(IsTester());
        return identifier.ADID ?? "";
    }

    public static void ArrangeTesterStatus(string? idfa)
    {
        // Before the cache is read, nobody knows the testers.
        if (AnalyticsEntity is null || string.IsNullOrWhiteSpace(idfa) || ConfigEngine.GetInstance()?.IsCachedFeaturesInitialize() == false)
            return;
        var isTester = RemoteFeatures.Testers.Value.IsTester(idfa);
        UserAttributes.SetAttribute(CustomAttributes.IsTester, isTester);
        if (isTester != AnalyticsEntity.IsTester)
        {
            AnalyticsEntity.SetIsTester(isTester);
            MasterController.Instance?.LeaderboardController.UpdateTesterStatus().Forget();
        }
        SaveAnalyticsEntity();
    }

    public static void SetIDFA(string? idfa)
    {
        if (AnalyticsEntity is null || string.IsNullOrWhiteSpace(idfa) || idfa == AnalyticsEntity.IdentifierEntity.ADID)
            return;
        LogManager.LogToAll("Tester ID: " + idfa);
        UserAttributes.SetAttribute(UserAttributes.IDFA, idfa);
        AnalyticsEntity.IdentifierEntity.SetAdvertisingID(idfa);
        ArrangeTesterStatusWithIDFA();
    }

    private static string InstallVersionOf(BoardEntity? player) =>
        new[] { player?.InstallVersion, AnalyticsEntity?.FirstAppOpenVersion }.FirstOrDefault(v => Version.TryParse(v, out _))
        ?? App.Version;

    private static long InstallDateOf(BoardEntity? player) =>
        player is { InstallDate: > 0 } ? player.InstallDate
        : AnalyticsEntity is { FirstSessionStart: > 0 } ? AnalyticsEntity.FirstSessionStart
        : DateUtils.CurrentMillisecond();
}
