/*
 * Visits the game every five days over four weeks and checks the reminders that its features plan.
 * At each stop the notifications of each feature are compared with the times of its current event
 * run, and then the game's own schedule is written to a text. The restart at the end of a round
 * moves the clock to the next stop, and the collected text is compared with a recorded snapshot
 * after the last one.
 */
using Tests.DiariesTests;

namespace Tests.FeaturesTests;

public sealed class FeatureReminderTests
{
    private const int SecondsPerDay = 86400;

    /// <summary>
    /// The index is the number of hours, so index 2 gives "two". A gap of five hours or more would
    /// be out of range.
    /// </summary>
    private static readonly string[] WordsForHourCounts = ["no", "one", "two", "three", "four"];

    /// <summary>All features run within these four weeks.</summary>
    [Fact]
    public void RemindersOfAFeatureAppearOnlyDuringItsEventRunAndHaveTexts()
    {
        using var game = new HeadlessGame();
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.StartAtLevel(14);
        HashSet<string> remindingFeatures = [];
        List<string> plannedReminders = [];
        // The stops are on days 0, 5, 10, 15, 20 and 25.
        for (var days = 0; days < 28; days += 5)
        {
            foreach (var feature in CurrentGame.Features!.GetHandlers<ISystemNotificationHandler>())
            {
                var notifications = feature.GetNotifications().ToList();
                if (notifications.Count == 0)
                    continue;
                var (start, end) = GetEventRunTimes(feature);
                var times = notifications.ConvertAll(notification => notification.TimeMs);
                // InRange includes both limits, so end - 1 rules out a reminder at the very moment
                // when the event ends.
                Assert.All(times, time => Assert.InRange(time, start, end - 1));
                // The times may rise or fall, but must not repeat: Distinct shortens both sorted
                // lists, so a list with a duplicate equals neither.
                List<long>[] sortedTimes =
                [
                    [.. times.Distinct().Order()],
                    [.. times.Distinct().OrderDescending()],
                ];
                Assert.Contains(times, sortedTimes);
                Assert.All(notifications.SelectMany(notification => new[] { notification.Title, notification.Text }), text =>
                    Assert.False(string.IsNullOrWhiteSpace(text) || text.Contains("key_"), $"{feature.NotificationKeyPrefix}: '{text}'")
                );
                // The third reminder must name the whole hours between the last time in the list
                // and the end. If two hours are left, its text must contain "two hours".
                if (feature is RecurringEventHandlerBase)
                    Assert.Contains(
                        $"{WordsForHourCounts[(end - times[^1]) / DateUtils.MsPerHour]} hours",
                        notifications[2].Text,
                        StringComparison.OrdinalIgnoreCase
                    );
                remindingFeatures.Add(feature.GetType().Name);
            }
            game.User.Energy = 0;
            plannedReminders.Add($"{Device.LocalNow:ddd yyyy-MM-dd}");
            // A reminder that is due after the next visit is left out, because that visit plans
            // anew. No visit follows day 25, so everything planned there is kept.
            var awayUntil = days < 25 ? Device.LocalNow.AddDays(5) : DateTime.MaxValue;
            plannedReminders.AddRange(
                game.ScheduleAndGetNotifications()
                    .Where(reminder => reminder.DueTime < awayUntil)
                    .Select(reminder => $"  {reminder.DueTime:ddd MM-dd HH:mm}  {reminder.Title} | {reminder.Text}")
            );
            game.Restart(5 * SecondsPerDay);
        }
        // The assertions in the loop would also pass if no feature planned anything, so at least
        // nine different handlers must have done so.
        Assert.True(remindingFeatures.Count > 8, string.Join(' ', remindingFeatures));
        SnapshotRecorder.CompareWithRecordedSnapshot("reminders", string.Join('\n', plannedReminders));
    }

    /// <summary>
    /// Each kind of handler keeps its run elsewhere. A new kind, or one whose season or week is
    /// missing, reaches the last case and stops the test.
    /// </summary>
    private static (long Start, long End) GetEventRunTimes(ISystemNotificationHandler feature) =>
        feature switch
        {
            RecurringEventHandlerBase recurring => (recurring.CurrentRun.Schedule.StartMs, recurring.CurrentRun.Schedule.EndMs),
            CardAlbum { AlbumConfig: var album } => (album.StartTime, album.EndTime),
            SeasonPassHandler when CurrentGame.Season is { Config: var season } => (season.StartTime, season.EndTime),
            BoardWeekHandler { RunningWeekConfig: { } week } => (week.EventStartUnix, week.GetEventEndUnixMs()),
            _ => throw new NotSupportedException($"When does {feature.GetType().Name} begin and end?"),
        };
}
