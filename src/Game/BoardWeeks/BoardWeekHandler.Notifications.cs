namespace RibbonRoom;

// Notifications at the start of the event, on its second and last day, and in its last hours.
public sealed partial class BoardWeekHandler : ISystemNotificationHandler
{
    public bool HasNotificationToSchedule()
    {
        var week = RunningWeekConfig;
        if (week == null || Player.User.Level < week.TeaserShowLevel)
            return false;

        // The texts of the notifications are part of the event's content.
        return GetEventTheme(week.Index) != null;
    }

    public int GetNotificationCount() => 4;

    public string GetNotificationTitle(int notificationIndex) => GetLocalizedText(GetNotificationTitleKey(notificationIndex));

    public string GetNotificationDescription(int notificationIndex) => GetLocalizedText(GetNotificationDescriptionKey(notificationIndex));

    public string GetNotificationTitleKey(int index) => $"key_notif_title_{index}";

    public string GetNotificationDescriptionKey(int index) => $"key_notif_desc_{index}";

    public long GetNotificationTimeInUnixSeconds(int notificationIndex)
    {
        var running = RunningWeekConfig!;
        var start = running.EventStartUnix;
        var end = running.GetEventEndUnixMs();
        const long hour = DateUtils.MsPerHour;
        long[] times = [start + 2 * hour, start + 26 * hour, end - 22 * hour, end - 2 * hour];
        return times[notificationIndex] / 1000;
    }

    public string GetNotificationKeyPrefix() => RunningWeekConfig!.EventTag;

    public bool UsesLocalTimeForNotifications() => false;

    private string GetLocalizedText(string key) =>
        Localizer.Instance.GetLocalizedStringOrEmpty(Localizer.GetBoardWeekTextTableName(RunningWeekConfig!.Index), key);
}
