/*
 * Passes reports and player properties to the analytics service by way of
 * SaveChanges.RunWhenComplete. SendReport goes straight to SendReportNow if the service is ready,
 * and otherwise waits for its answer first. SendReportNow refreshes the user properties before it
 * hands over the report. Unchanged properties cause no call, because _sentUserProperties remembers
 * what the service accepted.
 */
namespace RibbonRoom;

// Sends reports and properties of the player to the analytics service.
public sealed partial class AnalyticsController
{
    /// <summary>
    /// The last accepted value of each key. It is held in memory only, so a new controller sends
    /// the properties again.
    /// </summary>
    private readonly Dictionary<string, string> _sentUserProperties = [];

    /// <summary>A timestamp is added if the report has values.</summary>
    public void SendReport(string reportName, IReadOnlyList<ReportValue> values)
    {
        bool isNameOnlyReport = values.Count == 0;
        // The time is taken here and not when the report is sent, so a report that waits for the
        // service keeps the time of this call. The values are copied to a new list, and the
        // caller's list stays unchanged.
        if (!isNameOnlyReport)
            values = [.. values, new("event_timestamp", new DateTimeOffset(Device.UtcNow).ToUnixTimeMilliseconds())];
        if (IsReadyToReport())
            SendReportNow(reportName, values);
        else
            SaveChanges.RunWhenComplete(() => SendLater().FireAndForget());

        async Task SendLater()
        {
            // If the connection fails, the wait ends with false and the report is dropped.
            if (await WaitUntilServiceResponds())
                SendReportNow(reportName, values);
        }
    }

    /// <summary>Sets a property that is sent with all reports. Empty values are ignored.</summary>
    public void SetUserProperty(string key, string? value)
    {
        if (AnalyticsService != null && !string.IsNullOrWhiteSpace(value))
            SaveChanges.RunWhenComplete(() => SendUserPropertyIfChanged(key, value));
    }

    private void SendUserPropertyIfChanged(string key, string value)
    {
        // The service is checked again, because StopReporting can clear it between SetUserProperty
        // and this call. A key that was not sent yet gives null, which differs from any value that
        // passed SetUserProperty.
        if (AnalyticsService == null || _sentUserProperties.GetValueOrDefault(key) == value)
            return;
        bool isSent = AnalyticsService.TryCallPlugin(service => service.SetUserProperty(key, value));
        // A value is only stored as sent if the service accepted it.
        if (isSent)
            _sentUserProperties[key] = value;
    }

    public void UpdateUserProperties()
    {
        var analytics = Installation.SavedData;
        SetUserProperty("zq_is_tester", ToZeroOrOne(analytics?.IsTester == true));
        if (CurrentGame.Player is { } player)
            SetUserPropertiesFromPlayer(player, analytics);
        if (GoOnlineReminderSettings.Instance is { } online)
            SetUserProperty("session_start_online", online.Config.IsOnlineLogicActive ? "active" : "inactive");
    }

    private void SendReportNow(string reportName, IReadOnlyList<ReportValue> values)
    {
        // User properties are read now, so a report that had to wait is sent with the player's
        // current level and currencies, not those from the time of the event.
        UpdateUserProperties();
        SaveChanges.RunWhenComplete(() =>
        {
            if (LogManager.IsLoggingEnabled() && !DebugOptions.Current.HideFirebaseEvents)
                LogManager.Log(
                    $"FirebaseController {reportName}{string.Join(DebugOptions.Current.ReformatFirebaseLogs ? "\n" : "", values)}"
                );
            AnalyticsService?.TryCallPlugin(service => service.Send(reportName, values));
        });
    }

    /// <summary>Sets the properties that are only sent in the first session with a report service.</summary>
    private void SetUserPropertiesOfFirstSession()
    {
        // Initialize calls this method as long as the number stored under
        // FirstLoadTimeReportStoreKey is below 1.
        SetUserProperty("zq_first_open_time", $"{DateUtils.GetCurrentUnixMilliseconds()}");
        SetUserProperty("zq_install_version", App.Version);
        // The session id does not use the game's random number generator, because reports must not change the game.
        SetUserProperty("zq_session_id", $"{Guid.NewGuid()}");
        LogManager.Log($"First session user properties: {string.Join(", ", _sentUserProperties)}");
    }

    private static string ToZeroOrOne(bool isOn) => isOn ? "1" : "0";

    private void SetUserPropertiesFromPlayer(PlayerSave player, InstallationSave? analytics)
    {
        var user = player.User;
        SetUserProperty("zq_level", $"{user.Level}");
        SetUserProperty("zq_coin", $"{user.Coin}");
        SetUserProperty("zq_gem", $"{user.Gem}");
        SetUserProperty("zq_energy", $"{user.Energy}");
        SetUserProperty("zq_af_data", ToZeroOrOne(player.AttributionEntity != null));
        // The name of a computer often contains the name of its owner, so it is not reported.
        SetUserProperty("zq_device_name", Device.OperatingSystem);
        SetUserProperty("zq_session_number", $"{analytics?.SessionCount ?? 0}");
        if (player.Settings is { } settings)
            SetUserProperty("zq_settings", GetSettingsText(settings));
        SetUserProperty("zq_media_source", $"{UserAttributes.Current.GetAttribute("media_source")}");
        // If an entity is missing, the text is empty and SetUserProperty ignores it. The service
        // then keeps the value that was sent before.
        SetUserProperty("energy_multiplier", $"{player.FeatureEntity?.EnergyMultiplierEntity?.Multiplier}");
        SetUserProperty("device_score", $"{user.DeviceScore}");
        if (CurrentGame.GeneratedTasks is { } tasks)
        {
            SetUserProperty("elo", tasks.DescribeSkillRatingsForReport());
            // The XP in the current level and the XP needed to finish it: 40 of 100 gives
            // "40_100".
            if (CurrentGame.Balance.LevelRewardsConfig.LevelData is { } levels)
                SetUserProperty("level_progression", $"{user.LevelXP}_{levels.GetXPToFinishLevel(user.Level)}");
        }
    }

    private static string GetSettingsText(SettingsEntity settings)
    {
        // The saved flags mean "off", so they are inverted: 1 is on. The order is sound, music,
        // vibration, notifications, and it must stay fixed because the text has no names. If only
        // music is muted, the result is "1_0_1_1".
        bool[] switches = [!settings.IsSoundMuted, !settings.IsMusicMuted, !settings.IsVibrationDisabled, !settings.IsNotificationDisabled];
        return string.Join('_', switches.Select(ToZeroOrOne));
    }

    private async Task ReportNotificationPermission()
    {
        // A true result means that the service is ready and a player exists, which the access to
        // Player below relies on.
        var isReady = await WaitForServiceAndPlayerSave();
        if (!isReady)
            return;
        int allowed = CurrentGame.Player!.Settings.IsNotificationDisabled ? 0 : 1;
        // The default of -1 equals neither 0 nor 1, so the first run raises the event. Later runs
        // raise it only if the setting differs from the stored one.
        if (KeyValueStore.GetInt(ReportedNotificationPermissionKey, -1) == allowed)
            return;
        KeyValueStore.SetInt(ReportedNotificationPermissionKey, allowed);
        EventBus<AnalyticsEvents.NotificationPermissionChanged>.Raise(new(allowed == 1));
    }
}
