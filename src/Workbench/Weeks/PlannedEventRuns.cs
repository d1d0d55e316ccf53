/*
 * Lists what a feature calendar has running at a given time: recurring events, the board week, an
 * offer, the season and the album. The calendar is kept twice, as it was given and as a snapshot
 * in which no part of a week is shorter than a day. The public At reads the snapshot and HasDays
 * the calendar as given, so a turn that the first finds and the second denies is there only
 * through the raised duration.
 */
namespace Workbench;

/// <summary>What the calendar has for a time. One who has forgotten how long a part lasts has planned it all the same: it counts for a day.</summary>
internal sealed class PlannedEventRuns
{
    private readonly FeatureCalendarConfig _calendar,
        _whole;

    public PlannedEventRuns(FeatureCalendarConfig calendar)
    {
        (_calendar, _whole) = (calendar, SaveSnapshot.Of(calendar));
        // A DurationDays of 0 becomes 1, and 3 stays 3. The raising is done on the snapshot
        // because HasDays needs the durations as planned.
        foreach (var part in _whole.WeeklyRotation?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
        foreach (var part in _whole.OfferCalendar?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
    }

    public List<UpcomingEventRun> At(long time) => [.. At(_whole, time)];

    public bool HasDays(UpcomingEventRun turn, long time) => At(_calendar, time).Any(turn.IsOf);

    private static IEnumerable<UpcomingEventRun> At(FeatureCalendarConfig calendar, long time)
    {
        var slots = (calendar.WeeklyRotation?.Weeks ?? []).SelectMany(week =>
            week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents)
        );
        // An event planned in several slots is resolved once. Board events are left to
        // ResolveBoardEvent below.
        foreach (var id in slots.Where(slot => !slot.IsBoardEvent).Select(slot => slot.EventID).Distinct())
            if (FeatureCalendarResolver.ResolveRecurringEvent(calendar, id, time) is { } turn && turn.StartTime <= time)
                yield return new UpcomingEventRun(UpcomingEventRun.Event, $"{id}", turn.StartTime, turn.EndTime);
        if (FeatureCalendarResolver.ResolveBoardEvent(calendar, time) is { } week && week.EventStartUnix <= time)
            yield return new UpcomingEventRun(
                UpcomingEventRun.BoardWeek,
                $"{week.BoardEventIndex}",
                week.EventStartUnix,
                week.EventStartUnix + week.EventDurationUnix
            );
        if (FeatureCalendarResolver.ResolveOffer(calendar, time, popupOffersEntity: null) is { } offer)
            yield return new UpcomingEventRun(UpcomingEventRun.Offer, offer.OfferID, offer.StartTime, offer.EndTime);
        // The end is exclusive for both cycles: at EndTime itself the season is over.
        foreach (
            var (kind, cycle) in new[] { (UpcomingEventRun.Season, calendar.SeasonPassCycle), (UpcomingEventRun.Album, calendar.CardCollectionCycle) }
        )
            if (FeatureCalendarResolver.ResolveSeasonalCycle(cycle, time) is { } season && time < season.EndTime)
                yield return new UpcomingEventRun(kind, season.ContentLabel, season.StartTime, season.EndTime);
    }
}
