// Options for input, screens, notifications and the device.
public sealed partial class DebugOptions
{
    private const string InputGroup = "27-Input",
        NotificationGroup = "36-Notification",
        DragThresholdGroup = "38-DragTreshold",
        FpsGroup = "68 - FPS",
        PlayDayCountGroup = "69 - PlayDayCount",
        DeviceScoreGroup = "72 - CategoryDeviceScore";

    /// <summary>Measured in screen units.</summary>
    [Option(DragThresholdGroup)]
    public int DragThreshold { get; set; }

    [Option(FpsGroup)]
    public int TargetFPS { get; set; }

    [Option(DeviceScoreGroup)]
    public int DeviceScore { get; set; }

    /// <summary>Ends all input blocks, so that testers can use a blocked screen again.</summary>
    [Option(InputGroup)]
    public void InputEnable() => InputBlockMonitor.Instance?.EndAllBlocks();

    [Option(InputGroup)]
    public void InputDisable() => ScreenInput.Block();

    [Option("28-Scene")]
    public void OpenMetaScreen()
    {
        if (SceneController.Instance?.ScreenNavigator is not { } navigator || CurrentGame.IsHomeScreenSelected)
            throw new CheatRefusedException("No board is shown");
        navigator.OpenMetaScreen();
    }

    [Option(NotificationGroup)]
    public void LogNotifications() => NotificationScheduler.LogUpcomingNotifications();

    /// <summary>Shows all notifications after a few seconds, while the game is running.</summary>
    [Option(NotificationGroup)]
    public void TestNotifications()
    {
        NotificationScheduler.ScheduleNotifications(usesTestDelay: true);
        Tween.CallAfter(NotificationManager.TestDelaySeconds + 1, NotificationManager.Instance.ShowDueNotifications);
    }

    [Option(DragThresholdGroup)]
    public void SetDragTreshold() => Pointer.DragThreshold = DragThreshold;

    [Option("64-Internet Connection")]
    public void LogInternetConnectionStatus() =>
        LogManager.LogAlways($"Internet Connection Status: {(Device.IsOnline ? "Reachable" : "NotReachable")}");

    [Option("65- Online Logic")]
    public void LogOnlineLogicABGroup()
    {
        if (UserAttributes.GetAttribute(CustomAttributes.LocalAbTestGroup) is { } group)
            LogManager.LogAlways($"Online Logic AB Group Value: {group}");
    }

    [Option(FpsGroup)]
    public void SetTargetFPS() => App.TargetFrameRate = TargetFPS;

    [Option(FpsGroup)]
    public void ClearFPSTrackers() => SDKController.Instance?.Node.GetComponent<PerformanceController>()?.ResetMetrics();

    [Option(PlayDayCountGroup)]
    public void LogPlayDayCount() => LogManager.LogAlways($"PlayDayCount: {ConfigClient.GetPlayDayCount()}");

    [Option(DeviceScoreGroup)]
    public void OverrideDeviceScore() => PlayerCheats.OverrideDeviceScore(DeviceScore);

    [Option(DeviceScoreGroup)]
    public void ResetDeviceScore() => PlayerCheats.ForgetDeviceScore();

    [Option(DeviceScoreGroup)]
    public void LogDeviceAttributes()
    {
        var score = UserAttributes.GetAttribute(CustomAttributes.DeviceScore);
        var tier = UserAttributes.GetAttribute(CustomAttributes.DeviceTier);
        if (score != null && tier != null)
            LogManager.LogAlways($"Device Score: {score} | Device Tier: {tier}");
    }
}
