namespace RibbonRoom;

// Sends reports, together with properties of the player.
public sealed partial class ReportController
{
    private readonly Dictionary<string, string> _sentProperties = [];

    /// <summary>Sends a report as soon as the service is ready. A timestamp is added if the report has values.</summary>
    public void SendReport(string report, IReadOnlyList<EventParam> values)
    {
        if (values.Count > 0)
            values = [.. values, new("event_timestamp", new DateTimeOffset(Device.UtcNow).ToUnixTimeMilliseconds())];
        if (IsReportingReady())
            SendNow(report, values);
        else
            SendLater().FireAndForget();

        async Task SendLater()
        {
            if (await WaitUntilInitialized())
                SendNow(report, values);
        }
    }

    /// <summary>Sets a property that is sent with all reports. An empty value does not change it.</summary>
    public void SetUserProperty(string key, string? value)
    {
        if (ReportService == null || string.IsNullOrWhiteSpace(value) || _sentProperties.GetValueOrDefault(key) == value)
            return;
        bool isSent = ReportService.TryCall(service => service.SetProperty(key, value));
        // A value that the service did not accept is not remembered, so it can be sent again.
        if (isSent)
            _sentProperties[key] = value;
    }

    public void UpdateUserProperties()
    {
        var analytics = ConfigClient.AnalyticsEntity;
        SetUserProperty("zq_is_tester", ToFlag(analytics?.IsTester == true));
        if (CurrentGame.Player is { } player)
            SetPlayerProperties(player, analytics);
        if (OnlineLogicController.Instance is { } online)
            SetUserProperty("session_start_online", online.Config.IsOnlineLogicActive ? "active" : "inactive");
    }

    private void SendNow(string report, IReadOnlyList<EventParam> values)
    {
        UpdateUserProperties();
        if (LogManager.IsLoggingEnabled() && !DebugOptions.Current.HideFirebaseEvents)
            LogManager.Log($"FirebaseController {report}{string.Join(DebugOptions.Current.ReformatFirebaseLogs ? "\n" : "", values)}");
        ReportService?.TryCall(service => service.Send(report, values));
    }

    /// <summary>Sets the properties that are only sent in the first session with a report service.</summary>
    private void SetFirstSessionProperties()
    {
        SetUserProperty("zq_first_open_time", $"{DateUtils.GetCurrentUnixMilliseconds()}");
        SetUserProperty("zq_install_version", App.Version);
        // Does not use the game's random numbers, so that the game plays the same with and without reports.
        SetUserProperty("zq_session_id", $"{Guid.NewGuid()}");
        LogManager.Log($"First session user properties: {string.Join(", ", _sentProperties)}");
    }

    private static string ToFlag(bool isOn) => isOn ? "1" : "0";

    private void SetPlayerProperties(BoardEntity player, AnalyticsEntity? analytics)
    {
        var user = player.User;
        SetUserProperty("zq_level", $"{user.Level}");
        SetUserProperty("zq_coin", $"{user.Coin}");
        SetUserProperty("zq_gem", $"{user.Gem}");
        SetUserProperty("zq_energy", $"{user.Energy}");
        SetUserProperty("zq_af_data", ToFlag(player.AttributionEntity != null));
        // The name of a computer often contains the name of its owner, so it is not reported.
        SetUserProperty("zq_device_name", Device.OperatingSystem);
        SetUserProperty("zq_session_number", $"{analytics?.SessionCount ?? 0}");
        if (player.Settings is { } settings)
        {
            bool[] switches =
            [
                !settings.IsSoundMuted,
                !settings.IsMusicMuted,
                !settings.IsVibrationDisabled,
                !settings.IsNotificationDisabled,
            ];
            SetUserProperty("zq_settings", string.Join('_', switches.Select(ToFlag)));
        }
        SetUserProperty("zq_media_source", $"{UserAttributes.GetAttribute("media_source")}");
        SetUserProperty("energy_multiplier", $"{player.FeatureEntity?.EnergyMultiplierEntity?.Multiplier}");
        SetUserProperty("device_score", $"{user.DeviceScore}");
        if (CurrentGame.Features?.GeneratedTaskHandler is { } tasks)
        {
            SetUserProperty("elo", tasks.GetRatingsForReport());
            // Without skipRewardOverrides, this call would already decide the rewards of the level.
            if (CurrentGame.Balance.BalanceLevelRewardConfig.LevelData?.GetCurrentLevelData(user, skipRewardOverrides: true) is { } level)
                SetUserProperty("level_progression", $"{user.LevelXP}_{level.TotalXP}");
        }
    }
}
