/*
 * Answers a caller's questions about the running event's reminders one by one, with an index from
 * 0 to 3. IsNotificationAvailable has to hold first, because the texts, times and tag read Running
 * without a null check.
 */
namespace RibbonRoom;

// Four reminders: as the event begins, on its second day, on its last, and in its last hours.
public sealed partial class BoardWeekHandler : INotificationHandler
{
    public bool IsNotificationAvailable() =>
        Running is { } running
        && Player.User.Level >= running.TeaserShowLevel
        // Its words come with its content.
        && GetEventData(running.Index) != null;

    public int GetNotificationCount() => 4;

    public string GetTitle(int index) => Worded(GetTitleKey(index));

    public string GetDesc(int index) => Worded(GetDescKey(index));

    public string GetTitleKey(int index) => $"key_notif_title_{index}";

    public string GetDescKey(int index) => $"key_notif_desc_{index}";

    public long GetDateScheduledSeconds(int index)
    {
        var running = Running!;
        var (start, end) = (running.EventStartUnix, running.EventFinishUnix());
        const long hour = DateUtils.OneHourInMilliSeconds;
        // Start and end are in milliseconds, the result is in seconds. For an event of 72 hours,
        // the times are 2, 26, 50 and 70 hours after its start. They ascend only if the event
        // lasts more than 48 hours.
        long[] times = [start + 2 * hour, start + 26 * hour, end - 22 * hour, end - 2 * hour];
        return times[index] / 1000;
    }

    public string GetTag() => Running!.EventTag;

    public bool IsUseUTC() => false;

    private string Worded(string key) => Localizer.Instance.GetLocalizedStringSkipTester(Localizer.GetFeatureTable(Running!.Index), key);
}
