namespace RibbonRoom;

// Schedules six notifications during a season. The number in a text's key is not the number of days that are left.
public sealed partial class SeasonPassHandler : ISystemNotificationHandler
{
    private static readonly (int Text, long BeforeEnd)[] ScheduledNotifications =
    [
        (1, 9 * DateUtils.MsPerHour),
        (4, 7 * DateUtils.MsPerDay),
        (8, 14 * DateUtils.MsPerDay),
        (15, 21 * DateUtils.MsPerDay),
        (22, 25 * DateUtils.MsPerDay),
        (29, 0),
    ];

    public string NotificationKeyPrefix => $"Season{CurrentSeason!.Config.ID}";

    public IEnumerable<FeatureNotification> GetNotifications()
    {
        if (CurrentSeason is not { HasSeasonEnded: false, RemainingMs: <= DateUtils.MsPerAverageMonth } season)
            return [];
        return ScheduledNotifications.Select(
            (notification, index) =>
                new FeatureNotification(
                    GetTextWithEmoji(season.Theme.DayNotifTitleEmojiUnicode, index, $"key_notif_season_{notification.Text}day_title"),
                    GetTextWithEmoji(season.Theme.DayNotifDescEmojiUnicode, index, $"key_notif_season_{notification.Text}day_desc"),
                    GetNotificationTimeMs(season.Config, notification.BeforeEnd)
                )
        );
    }

    /// <summary>Returns the time of a notification. The last entry welcomes the player half a day after the season's start.</summary>
    private static long GetNotificationTimeMs(SeasonConfig season, long msBeforeEnd)
    {
        var isWelcome = msBeforeEnd == 0;
        return isWelcome ? season.StartTime + 12 * DateUtils.MsPerHour : season.EndTime - msBeforeEnd;
    }

    private string GetTextWithEmoji(List<string> emojis, int emojiIndex, string textKey)
    {
        var text = CurrentSeason!.GetSeasonText(textKey);
        var emoji = emojis.ElementAtOrDefault(emojiIndex);
        return string.IsNullOrEmpty(emoji) ? text : $"{emoji} {text}";
    }
}
