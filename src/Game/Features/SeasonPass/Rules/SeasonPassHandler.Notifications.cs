/*
 * Answers questions about a season's notifications by index, where one index picks both a row of
 * the table and an emoji from the theme's lists. Texts come from the current season's wording, and
 * times are computed from its start or end. HasNotificationToSchedule has to be true first,
 * because the texts, times and key prefix read CurrentGame.Season without a null check.
 */
namespace RibbonRoom;

// Schedules six notifications during a season. The number in a text's key is not the number of days that are left.
public sealed partial class SeasonPassHandler : ISystemNotificationHandler
{
    /// <summary>
    /// A row's position is its notification index, so reordering rows also pairs them with other
    /// emojis. A BeforeEnd of 0 marks the welcome.
    /// </summary>
    private static readonly (int Text, long BeforeEnd)[] ScheduledNotifications =
    [
        (1, 9 * DateUtils.MsPerHour),
        (4, 7 * DateUtils.MsPerDay),
        (8, 14 * DateUtils.MsPerDay),
        (15, 21 * DateUtils.MsPerDay),
        (22, 25 * DateUtils.MsPerDay),
        (29, 0),
    ];

    public bool HasNotificationToSchedule() => CurrentGame.Season is { HasSeasonEnded: false, RemainingMs: <= DateUtils.MsPerAverageMonth };

    public int GetNotificationCount() => ScheduledNotifications.Length;

    public string GetNotificationTitle(int notificationIndex) =>
        GetTextWithEmoji(
            CurrentGame.Season!.Theme.DayNotifTitleEmojiUnicode,
            notificationIndex,
            GetNotificationTitleKey(notificationIndex)
        );

    public string GetNotificationDescription(int notificationIndex) =>
        GetTextWithEmoji(
            CurrentGame.Season!.Theme.DayNotifDescEmojiUnicode,
            notificationIndex,
            GetNotificationDescriptionKey(notificationIndex)
        );

    public string GetNotificationTitleKey(int index) => $"key_notif_season_{ScheduledNotifications[index].Text}day_title";

    public string GetNotificationDescriptionKey(int index) => $"key_notif_season_{ScheduledNotifications[index].Text}day_desc";

    /// <summary>Returns the time of a notification. The last entry welcomes the player half a day after the season's start.</summary>
    public long GetNotificationTimeInUnixSeconds(int notificationIndex)
    {
        var season = CurrentGame.Season!.Config;
        var msBeforeEnd = ScheduledNotifications[notificationIndex].BeforeEnd;
        var isWelcome = msBeforeEnd == 0;
        // In a 28-day season, index 4 (25 days before the end) falls 3 days after the start.
        var scheduledMs = isWelcome ? season.StartTime + 12 * DateUtils.MsPerHour : season.EndTime - msBeforeEnd;
        return scheduledMs / 1000;
    }

    public string GetNotificationKeyPrefix() => $"Season{CurrentGame.Season!.Config.ID}";

    public bool UsesLocalTimeForNotifications() => false;

    private static string GetTextWithEmoji(List<string> emojis, int emojiIndex, string textKey)
    {
        var text = CurrentGame.Season!.GetSeasonText(textKey);
        // A theme list with fewer emojis than there are rows gives null here, and the text then
        // stands alone.
        var emoji = emojis.ElementAtOrDefault(emojiIndex);
        return string.IsNullOrEmpty(emoji) ? text : $"{emoji} {text}";
    }
}
