namespace RibbonRoom;

// Schedules six notifications during the four weeks of a season. The number in a text's key only identifies the text. It is not the number
// of days that are left.
public sealed partial class SeasonPassHandler : ISystemNotificationHandler
{
    private static readonly (int Text, long BeforeEnd)[] EndReminderTexts =
    [
        (1, 9 * DateUtils.OneHourInMilliSeconds),
        (4, 7 * DateUtils.OneDayInMilliSeconds),
        (8, 14 * DateUtils.OneDayInMilliSeconds),
        (15, 21 * DateUtils.OneDayInMilliSeconds),
        (22, 25 * DateUtils.OneDayInMilliSeconds),
        (29, 0),
    ];

    public bool IsNotificationAvailable() =>
        CurrentGame.Season is { HasSeasonEnded: false, RemainingMs: <= DateUtils.OneMonthInMilliSeconds };

    public int GetNotificationCount() => EndReminderTexts.Length;

    public string GetNotificationTitle(int index) =>
        GetTextWithEmoji(CurrentGame.Season!.Theme.DayNotifTitleEmojiUnicode, index, GetNotificationTitleKey(index));

    public string GetNotificationDescription(int index) =>
        GetTextWithEmoji(CurrentGame.Season!.Theme.DayNotifDescEmojiUnicode, index, GetNotificationDescriptionKey(index));

    public string GetNotificationTitleKey(int index) => $"key_notif_season_{EndReminderTexts[index].Text}day_title";

    public string GetNotificationDescriptionKey(int index) => $"key_notif_season_{EndReminderTexts[index].Text}day_desc";

    /// <summary>Returns the time of a notification. The last entry welcomes the player half a day after the season's start.</summary>
    public long GetNotificationUnixSeconds(int index)
    {
        var season = CurrentGame.Season!.Config;
        var msBeforeEnd = EndReminderTexts[index].BeforeEnd;
        var isWelcome = msBeforeEnd == 0;
        var scheduledMs = isWelcome ? season.StartTime + 12 * DateUtils.OneHourInMilliSeconds : season.EndTime - msBeforeEnd;
        return scheduledMs / 1000;
    }

    public string GetNotificationTag() => $"Season{CurrentGame.Season!.Config.ID}";

    public bool UsesLocalTimeForNotifications() => false;

    private static string GetTextWithEmoji(List<string> emojis, int index, string key)
    {
        var text = CurrentGame.Season!.GetSeasonText(key);
        var emoji = emojis.ElementAtOrDefault(index);
        return string.IsNullOrEmpty(emoji) ? text : $"{emoji} {text}";
    }
}
