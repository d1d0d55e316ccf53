/*
 * Loads the installation save into Installation.SavedData and copies install data, session data
 * and tester status from there to the player's save and the user attributes. LoadInstallationSave
 * must come first, because the tester methods and WriteInstallationSave return without effect
 * while SavedData is null. SetAdvertisingId stores a new id and then calls
 * UpdateTesterStatusAndLogging, which passes the stored id to UpdateTesterStatus and adjusts the
 * engine's log.
 */
namespace RibbonRoom;

// The player's analytics data, install data and tester status.
public static partial class ConfigClient
{
    public static void LoadInstallationSave()
    {
        var saved = StoredSaves.LoadSave<InstallationSave>(SaveKeys.Analytics);
        var isFirstSession = saved is null;
        var analytics = saved ?? new(new DeviceIdsEntity(Device.Id));
        // This is assigned before the steps below so that code which reads Installation already
        // finds the data.
        Installation.SavedData = analytics;
        analytics.AddMissingExperimentNamespaces();
        if (isFirstSession)
            LogManager.Log("Device ID: " + Device.Id);
        // When the program restarts its game without ending the session, the session start and
        // IsFirstSession stay as they are. Without this check, such a restart would count as a new
        // session.
        var isNewSession = isFirstSession || !RestartTransition.Current.IsProgramSessionContinued;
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
    public static void WriteInstallationSave(bool canWaitForOtherChanges = false)
    {
        if (Installation.SavedData is not null)
            QueuedSaveWriter.Instance?.QueueSave(SaveKeys.Analytics, Installation.SavedData, canWaitForOtherChanges);
    }

    public static void CopyInstallDataToSave(PlayerSave? playerSave)
    {
        if (playerSave is null)
            return;
        playerSave.Platform = GeneralUtils.GetPlatformName();
        // The player's save is passed in explicitly, so that the lookup works on this save, which
        // needn't be the current one.
        playerSave.InstallVersion = Installation.GetInstallVersion(playerSave);
        playerSave.InstallDate = Installation.GetInstallTimeMs(playerSave);
    }

    public static void SetSessionUserAttributes()
    {
        // Whole days are counted, so 47 hours give 1 and 23 hours give 0. If the clock was set
        // back, the difference is negative and becomes 0.
        var inactiveDays = Math.Max(
            0,
            (DateUtils.GetCurrentUnixMilliseconds() - LastSessionTimes.GetLastKnownGameTime()) / DateUtils.MsPerDay
        );
        UserAttributes.Current.SetSessionAttributes(
            Installation.GetInstallVersion(),
            App.Version,
            Installation.GetInstallTimeMs(),
            (int)inactiveDays
        );
    }

    /// <summary>Copies the data about the player's installation from the save to the attributes for config rules.</summary>
    public static void CopyInstallDataToUserAttributes() =>
        UserAttributes.Current.SetAttributes(
            new()
            {
                [UserAttributes.INSTALL_VERSION] = UserAttributes.ConvertVersionToInt(Installation.GetInstallVersion()),
                [UserAttributes.INSTALL_DATE] = Installation.GetInstallTimeMs(),
                [UserAttributes.PLATFORM] = GeneralUtils.GetPlatformName(),
            }
        );

    /// <summary>Updates the tester status, and enables the log of the config engine only for testers.</summary>
    public static void UpdateTesterStatusAndLogging()
    {
        // Without an identifier the log setting is left as it was, rather than switched off.
        if (Installation.SavedData?.IdentifierEntity is not { } identifier)
            return;
        UpdateTesterStatus(identifier.ADID);
        ConfigLogger.SetLoggingEnabled(Installation.IsTester());
    }

    /// <summary>
    /// Can be called again at any time: an empty id, missing data or an unloaded cache leaves the
    /// status unchanged. A missing engine doesn't stop it, because null == false is false.
    /// </summary>
    public static void UpdateTesterStatus(string? advertisingId)
    {
        if (Installation.SavedData is null || string.IsNullOrWhiteSpace(advertisingId))
            return;
        // The list of testers is unknown until the cache is loaded.
        if (RemoteConfigEngine.GetInstance()?.IsConfigCacheLoaded() == false)
            return;
        var isTester = RemoteFeatures.Testers.Value.IsTester(advertisingId);
        UserAttributes.Current.SetAttribute(CustomUserAttributeNames.IsTester, isTester);
        // SavedData still holds the old status here, which makes the comparison possible. The
        // backend is informed without waiting for its answer, and only after the new status is
        // stored.
        if (isTester != Installation.SavedData.IsTester)
        {
            Installation.SavedData.SaveTesterStatus(isTester);
            GameRoot.Instance?.BackendAccountController.ReportTesterStatus().FireAndForget();
        }
        WriteInstallationSave();
    }

    public static void SetAdvertisingId(string? advertisingId)
    {
        // An unchanged id ends here, which avoids a needless tester lookup and save.
        if (
            Installation.SavedData is null
            || string.IsNullOrWhiteSpace(advertisingId)
            || advertisingId == Installation.SavedData.IdentifierEntity.ADID
        )
            return;
        LogManager.LogAlways("Tester ID: " + advertisingId);
        UserAttributes.Current.SetAttribute(UserAttributes.IDFA, advertisingId);
        // Must precede the update below, which takes the id from SavedData and not from the
        // parameter.
        Installation.SavedData.IdentifierEntity.SetAdvertisingID(advertisingId);
        UpdateTesterStatusAndLogging();
    }
}
