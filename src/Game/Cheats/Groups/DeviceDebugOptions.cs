// Options for input, screens, notifications and the device.
public sealed partial class DebugOptions
{
    /// <summary>
    /// Some names carry unusual spelling and spacing. They are plain strings, so the compiler won't
    /// notice if one of them is changed.
    /// </summary>
    private const string InputMenuGroup = "27-Input",
        NotificationMenuGroup = "36-Notification",
        DragThresholdMenuGroup = "38-DragTreshold",
        FpsMenuGroup = "68 - FPS",
        PlayDayCountMenuGroup = "69 - PlayDayCount",
        DeviceScoreMenuGroup = "72 - CategoryDeviceScore";

    /// <summary>The distance before a drag starts, in screen units.</summary>
    [Option(DragThresholdMenuGroup)]
    public int DragThreshold { get; set; }

    /// <summary>
    /// Starts at 0 and doesn't show the rate in use. It has no effect until SetTargetFPS copies it
    /// to the app.
    /// </summary>
    [Option(FpsMenuGroup)]
    public int TargetFPS { get; set; }

    [Option(DeviceScoreMenuGroup)]
    public int DeviceScore { get; set; }

    /// <summary>Ends all input blocks, so that testers can use a blocked screen.</summary>
    [Option(InputMenuGroup)]
    public void InputEnable() => InputBlockMonitor.Instance?.EndAllBlocks();

    /// <summary>
    /// Keeps nothing with which to end this one block; InputEnable ends it along with the others.
    /// </summary>
    [Option(InputMenuGroup)]
    public void InputDisable() => InputBlocker.Block();

    [Option("28-Scene")]
    public void OpenMetaScreen()
    {
        // Covers three cases with one refusal: no board controller, no navigator, or the home
        // screen already selected. The last is only looked at once a navigator was found.
        if (BoardSceneController.Instance?.ScreenNavigator is not { } navigator || CurrentGame.IsHomeScreenSelected)
            throw new CheatRefusedException("No board is shown");
        navigator.OpenMetaScreen();
    }

    [Option(NotificationMenuGroup)]
    public void LogNotifications() => ReminderPlanner.LogUpcomingReminders();

    /// <summary>Shows all notifications after a few seconds.</summary>
    [Option(NotificationMenuGroup)]
    public void TestNotifications()
    {
        // The reminders must be planned before the delayed call below, which only shows those that
        // are due.
        ReminderPlanner.ScheduleReminders(usesTestDelay: true);
        // Waits one second longer than the test delay, so that the reminders are due when the call
        // comes. With a delay of 5 seconds it would run after 6.
        Tween.CallAfter(NotificationManager.DelaySecondsForTesters + 1, PlatformServices.Current.NotificationManager.ShowDueNotifications);
    }

    [Option(DragThresholdMenuGroup)]
    public void SetDragTreshold() => Pointer.DragThreshold = DragThreshold;

    [Option("64-Internet Connection")]
    public void LogInternetConnectionStatus() =>
        LogManager.LogAlways($"Internet Connection Status: {(Device.IsOnline ? "Reachable" : "NotReachable")}");

    /// <summary>
    /// Writes nothing if the user has no group, so a silent log means that the attribute is not
    /// set.
    /// </summary>
    [Option("65- Online Logic")]
    public void LogOnlineLogicABGroup()
    {
        if (UserAttributes.Current.GetAttribute(CustomUserAttributeNames.LocalAbTestGroup) is { } group)
            LogManager.LogAlways($"Online Logic AB Group Value: {group}");
    }

    [Option(FpsMenuGroup)]
    public void SetTargetFPS() => App.TargetFrameRate = TargetFPS;

    /// <summary>
    /// Does nothing if the controller or its frame rate monitor is missing.
    /// </summary>
    [Option(FpsMenuGroup)]
    public void ClearFPSTrackers() => AdsAndAnalyticsController.Instance?.Node.GetComponent<FrameRateMonitor>()?.ResetFpsMeasurements();

    [Option(PlayDayCountMenuGroup)]
    public void LogPlayDayCount() => LogManager.LogAlways($"PlayDayCount: {Installation.GetPlayDayCount()}");

    [Option(DeviceScoreMenuGroup)]
    public void OverrideDeviceScore() => PlayerCheats.OverrideDeviceScore(DeviceScore);

    /// <summary>
    /// Doesn't touch the DeviceScore field, so the number entered there can be applied again with
    /// OverrideDeviceScore.
    /// </summary>
    [Option(DeviceScoreMenuGroup)]
    public void ResetDeviceScore() => PlayerCheats.ForgetDeviceScore();

    [Option(DeviceScoreMenuGroup)]
    public void LogDeviceAttributes()
    {
        var score = UserAttributes.Current.GetAttribute(CustomUserAttributeNames.DeviceScore);
        var tier = UserAttributes.Current.GetAttribute(CustomUserAttributeNames.DeviceTier);
        // Logs only when both are known. If just one is set, nothing is written, not even the one
        // that is there.
        if (score != null && tier != null)
            LogManager.LogAlways($"Device Score: {score} | Device Tier: {tier}");
    }
}
