/*
 * Answers which runs the calendar plans for a given moment and whether the calendar itself gives
 * them a duration. It holds the calendar twice: as passed in, and as a copy whose parts last at
 * least one day. GetEventRunsAt uses the copy, so a run without a duration still turns up;
 * DoesCalendarSetDurationOfRun then looks for that run in the unchanged calendar, where it is
 * absent.
 */
namespace Workbench;

/// <summary>
/// The event runs that the calendar plans. A run without a duration counts as one day long, so that the mistake is reported.
/// </summary>
internal sealed class PlannedEventRuns
{
    /// <summary>
    /// The two must stay separate objects: if the original were raised to one day as well, a
    /// missing duration could no longer be detected.
    /// </summary>
    private readonly FeatureCalendarConfig _featureCalendar,
        _calendarWithDurationsOfAtLeastOneDay;

    public PlannedEventRuns(FeatureCalendarConfig calendar)
    {
        _featureCalendar = calendar;
        _calendarWithDurationsOfAtLeastOneDay = InMemorySaveCopier.CreateCopy(calendar);
        // A duration of 0 or less becomes 1, and 3 stays 3. A calendar without a weekly rotation
        // is skipped.
        foreach (var part in _calendarWithDurationsOfAtLeastOneDay.WeeklyRotation?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
        foreach (var part in _calendarWithDurationsOfAtLeastOneDay.OfferCalendar?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
    }

    public List<UpcomingEventRun> GetEventRunsAt(long timeMs) => [.. GetEventRunsAt(_calendarWithDurationsOfAtLeastOneDay, timeMs)];

    /// <summary>
    /// Pass the same time that was used to get the run, because the original calendar is searched
    /// at that moment only.
    /// </summary>
    public bool DoesCalendarSetDurationOfRun(UpcomingEventRun eventRun, long timeMs) =>
        GetEventRunsAt(_featureCalendar, timeMs).Any(eventRun.IsSameEvent);

    /// <summary>
    /// The start is included and the end is not: a run from 1000 to 2000 counts at 1000 and at
    /// 1999, but not at 2000. A run that ends where it starts would therefore never pass, which is
    /// why durations are raised first.
    /// </summary>
    private static IEnumerable<UpcomingEventRun> GetEventRunsAt(FeatureCalendarConfig calendar, long timeMs) =>
        GetCurrentAndNearbyEventRuns(calendar, timeMs).Where(eventRun => eventRun.StartMs <= timeMs && timeMs < eventRun.EndMs);

    /// <summary>Returns the current event runs, events that start later, and seasons and albums that have just ended.</summary>
    private static IEnumerable<UpcomingEventRun> GetCurrentAndNearbyEventRuns(FeatureCalendarConfig calendar, long timeMs)
    {
        var weeks = calendar.WeeklyRotation?.Weeks ?? [];
        // Events can stand in a part of a week or span the full week, and both lists are searched.
        var slots = weeks.SelectMany(week => week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents));
        // Board events are left out because the board week is looked up separately below. Distinct
        // prevents an event planned in several weeks from being returned repeatedly.
        foreach (var id in slots.Where(slot => !slot.IsBoardEvent).Select(slot => slot.EventID).Distinct())
            if (FeatureCalendar.FindScheduledRecurringEvent(calendar, id, timeMs) is { } eventRun)
                yield return new UpcomingEventRun(UpcomingEventRun.KindForRecurringEvents, $"{id}", eventRun.StartMs, eventRun.EndMs);
        if (FeatureCalendar.FindScheduledBoardWeek(calendar, timeMs) is { } boardWeek)
        {
            var end = boardWeek.EventStartMs + boardWeek.EventDurationMs;
            yield return new UpcomingEventRun(UpcomingEventRun.KindForBoardWeeks, $"{boardWeek.BoardWeekId}", boardWeek.EventStartMs, end);
        }
        if (FeatureCalendar.FindScheduledOffer(calendar, timeMs) is { } offer)
            yield return new UpcomingEventRun(UpcomingEventRun.KindForOffers, offer.OfferID, offer.StartMs, offer.EndMs);
        if (FeatureCalendar.FindScheduledSeason(calendar.SeasonPassCycle, timeMs) is { } season)
            yield return new UpcomingEventRun(UpcomingEventRun.KindForSeasons, season.ContentLabel, season.StartMs, season.EndMs);
        if (FeatureCalendar.FindScheduledSeason(calendar.CardCollectionCycle, timeMs) is { } album)
            yield return new UpcomingEventRun(UpcomingEventRun.KindForAlbums, album.ContentLabel, album.StartMs, album.EndMs);
    }
}
