namespace RibbonRoom;

// Notifications at the start of the event, on its second and last day, and in its last hours.
public sealed partial class BoardWeekHandler : ISystemNotificationHandler
{
    public string NotificationKeyPrefix => RunningWeekConfig!.EventTag;

    public IEnumerable<FeatureNotification> GetNotifications()
    {
        // The texts of the notifications are part of the event's content.
        if (RunningWeekConfig is not { } week || Player.User.Level < week.TeaserShowLevel || GetEventTheme(week.Index) == null)
            return [];
        var start = week.EventStartUnix;
        var end = week.GetEventEndUnixMs();
        const long hour = DateUtils.MsPerHour;
        long[] times = [start + 2 * hour, start + 26 * hour, end - 22 * hour, end - 2 * hour];
        return times.Select(
            (time, index) => new FeatureNotification(GetText($"key_notif_title_{index}"), GetText($"key_notif_desc_{index}"), time)
        );

        string GetText(string key) => Localizer.Instance.GetLocalizedStringOrEmpty(Localizer.GetBoardWeekTextTableName(week.Index), key);
    }
}
