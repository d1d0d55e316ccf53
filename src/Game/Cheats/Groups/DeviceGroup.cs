// Input, screens, reminders, and what the game knows of its surroundings.
public sealed partial class DebugOptions
{
    /// <summary>
    /// Both the entry fields and their buttons use these names, which keeps a number and the button
    /// that applies it in the same group.
    /// </summary>
    private const string Input = "27-Input",
        Notifications = "36-Notification",
        DragThresholds = "38-DragTreshold",
        CategoryFPS = "68 - FPS",
        CategoryPlayDayCount = "69 - PlayDayCount",
        CategoryDeviceScore = "72 - CategoryDeviceScore";

    /// <summary>In screen units.</summary>
    [Option(DragThresholds)]
    public int DragThreshold { get; set; }

    /// <summary>
    /// An entry field only: it begins at 0, whatever the current rate is, and SetTargetFPS applies
    /// it.
    /// </summary>
    [Option(CategoryFPS)]
    public int TargetFPS { get; set; }

    [Option(CategoryDeviceScore)]
    public int DeviceScore { get; set; }

    /// <summary>Ends all holds, whoever took them: that is how a tester frees a stuck screen.</summary>
    [Option(Input)]
    public void InputEnable() => InputBlockMonitor.Instance?.EndAllHolds();

    /// <summary>
    /// Takes a hold and keeps no reference to it here. InputEnable is the way back, as it ends this
    /// hold together with the others.
    /// </summary>
    [Option(Input)]
    public void InputDisable() => ScreenInput.Hold();

    /// <summary>
    /// Needs a scene controller with a navigator, and a screen other than home. Otherwise it
    /// throws, and the message is the same in each case.
    /// </summary>
    [Option("28-Scene")]
    public void OpenMetaScreen()
    {
        // The pattern tests for null and names the navigator in one step. Because the branch
        // throws, the navigator is known to be set below.
        if (SceneController.Instance?.ScreenNavigator is not { } navigator || CurrentGame.IsHomeChosen)
            throw new CheatRefusedException("No board is shown");
        navigator.OpenMetaScreen();
    }

    [Option(Notifications)]
    public void LogNotifications() => NotificationScheduler.LogNotifications();

    /// <summary>All of them come in a few seconds, beside the running game.</summary>
    [Option(Notifications)]
    public void TestNotifications()
    {
        // Planning comes first, since the call below only shows what has been scheduled and is due
        // by then.
        NotificationScheduler.ScheduleNotifications(immediate: true);
        // The additional second puts the call after the moment when the notifications fall due.
        // The manager instance is taken now, at the press, not when the wait ends.
        Tween.After(NotificationManager.ImmediateSeconds + 1, NotificationManager.Instance.ShowDue);
    }

    /// <summary>
    /// Until this runs, the number in DragThreshold is only an entry on the panel.
    /// </summary>
    [Option(DragThresholds)]
    public void SetDragTreshold() => Pointer.DragThreshold = DragThreshold;

    [Option("64-Internet Connection")]
    public void LogInternetConnectionStatus() =>
        LogManager.LogToAll($"Internet Connection Status: {(Device.IsOnline ? "Reachable" : "NotReachable")}");

    [Option("65- Online Logic")]
    public void LogOnlineLogicABGroup()
    {
        // A missing attribute is null and fails the pattern, so no line is logged for a user
        // without a group.
        if (UserAttributes.GetAttribute(CustomAttributes.LocalAbTestGroup) is { } group)
            LogManager.LogToAll($"Online Logic AB Group Value: {group}");
    }

    [Option(CategoryFPS)]
    public void SetTargetFPS() => App.TargetFrameRate = TargetFPS;

    /// <summary>
    /// Each step of the chain may be null; the press then has no effect and raises no error.
    /// </summary>
    [Option(CategoryFPS)]
    public void ClearFPSTrackers() => SDKController.Instance?.Node.Get<PerformanceController>()?.ResetMetrics();

    [Option(CategoryPlayDayCount)]
    public void LogPlayDayCount() => LogManager.LogToAll($"PlayDayCount: {ConfigClient.GetPlayDayCount()}");

    /// <summary>
    /// Passes the number as entered, including the 0 of an untouched field.
    /// </summary>
    [Option(CategoryDeviceScore)]
    public void OverrideDeviceScore() => PlayerCheats.OverrideDeviceScore(DeviceScore);

    [Option(CategoryDeviceScore)]
    public void ResetDeviceScore() => PlayerCheats.ForgetDeviceScore();

    [Option(CategoryDeviceScore)]
    public void LogDeviceAttributes()
    {
        // Both attributes are read first, so that one test can cover the pair.
        var (score, tier) = (
            UserAttributes.GetAttribute(CustomAttributes.DeviceScore),
            UserAttributes.GetAttribute(CustomAttributes.DeviceTier)
        );
        // A score without a tier, or a tier without a score, is not logged.
        if ((score, tier) is (not null, not null))
            LogManager.LogToAll($"Device Score: {score} | Device Tier: {tier}");
    }
}
