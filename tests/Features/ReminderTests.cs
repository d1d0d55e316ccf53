/*
 * Lives through a month in six visits, five days apart, and checks the reminders that running
 * features want to send. At each visit it asks the handlers for times and texts and tests them
 * against the feature's own start and end. Then the game schedules its reminders, and those that
 * would fire before the next visit are noted. The notes build up over the visits and are compared
 * as one diary at the end. TurnOf supplies the start and end, in milliseconds, for the kinds of
 * handler it knows.
 */
using Tests.DiariesTests;

namespace Tests.FeaturesTests;

public sealed class ReminderTests
{
    private const int Day = 86400;

    /// <summary>
    /// Indexed by whole hours left, so a last reminder five or more hours before the end throws
    /// instead of failing an assertion.
    /// </summary>
    private static readonly string[] Numbers = ["no", "one", "two", "three", "four"];

    /// <summary>On some days of a month with all that it brings.</summary>
    [Fact]
    public void AFeatureRemindsOfItselfOnlyWhileItRunsAndInItsOwnWords()
    {
        using var game = new HeadlessGame();
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.ReturnAt(14);
        HashSet<string> heard = [];
        List<string> planned = [];
        for (var days = 0; days < 28; days += 5)
        {
            foreach (
                var feature in CurrentGame.Features!.GetHandlers<INotificationHandler>().Where(feature => feature.IsNotificationAvailable())
            )
            {
                var (start, end) = TurnOf(feature);
                var times = Enumerable.Range(0, feature.GetNotificationCount()).Select(feature.GetScheduledUnixSeconds).ToList();
                // Times are in seconds and turns in milliseconds, hence the factor. The end itself
                // is already too late.
                Assert.All(times, time => Assert.InRange(time * 1000, start, end - 1));
                // The words count down to the end, and some are listed from there.
                List<long>[] orders =
                [
                    [.. times.Distinct().Order()],
                    [.. times.Distinct().OrderDescending()],
                ];
                // A repeated time fails as well: 5, 5, 9 equals neither 5, 9 nor 9, 5.
                Assert.Contains(times, orders);
                Assert.All(
                    Enumerable.Range(0, times.Count).SelectMany(index => new[] { feature.GetTitle(index), feature.GetDescription(index) }),
                    text =>
                        Assert.False(string.IsNullOrWhiteSpace(text) || text.Contains("key_"), $"{feature.GetNotificationTag()}: '{text}'")
                );
                // Hours are cut before they are subtracted: an end in hour 100 and a last reminder
                // in hour 97 call for "three hours".
                if (feature is RecurringEventHandlerBase)
                    Assert.Contains(
                        $"{Numbers[end / 1000 / 3600 - times[^1] / 3600]} hours",
                        feature.GetDescription(2),
                        StringComparison.OrdinalIgnoreCase
                    );
                heard.Add(feature.GetType().Name);
            }
            game.User.Energy = 0;
            planned.Add($"{Device.LocalNow:ddd yyyy-MM-dd}");
            // After the last day she does not come back.
            var awayUntil = days < 25 ? Device.LocalNow.AddDays(5) : DateTime.MaxValue;
            planned.AddRange(
                game.ScheduleReminders()
                    .Where(reminder => reminder.FireTime < awayUntil)
                    .Select(reminder => $"  {reminder.FireTime:ddd MM-dd HH:mm}  {reminder.Title} | {reminder.Text}")
            );
            game.Restart(5 * Day);
        }
        Assert.True(heard.Count > 8, string.Join(' ', heard));
        Diary.Compare("reminders", string.Join('\n', planned));
    }

    /// <summary>
    /// A handler that fits no arm throws, so a new kind of feature with notifications needs its own
    /// arm before the month can pass.
    /// </summary>
    private static (long Start, long End) TurnOf(INotificationHandler feature) =>
        feature switch
        {
            RecurringEventHandlerBase turn => (turn.Config.StartTime, turn.Config.EndTime),
            CardAlbumHandler { AlbumConfig: var album } => (album.StartTime, album.EndTime),
            SeasonPassHandler when CurrentGame.Season is { Config: var season } => (season.StartTime, season.EndTime),
            BoardWeekHandler { RunningWeek: { } week } => (week.EventStartUnix, week.GetEventEndUnixMs()),
            _ => throw new NotSupportedException($"When does {feature.GetType().Name} begin and end?"),
        };
}
