namespace Workbench;

/// <summary>What the calendar has for a time. One who has forgotten how long a part lasts has planned it all the same: it counts for a day.</summary>
internal sealed class PlannedEventRuns
{
    private readonly FeatureCalendarConfig _calendar,
        _calendarWithDurations;

    public PlannedEventRuns(FeatureCalendarConfig calendar)
    {
        (_calendar, _calendarWithDurations) = (calendar, SaveSnapshot.Create(calendar));
        foreach (var part in _calendarWithDurations.WeeklyRotation?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
        foreach (var part in _calendarWithDurations.OfferCalendar?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
    }

    public List<UpcomingEventRun> GetRunsAt(long time) => [.. GetRunsAt(_calendarWithDurations, time)];

    public bool HasDuration(UpcomingEventRun eventRun, long time) => GetRunsAt(_calendar, time).Any(eventRun.IsSameEvent);

    private static IEnumerable<UpcomingEventRun> GetRunsAt(FeatureCalendarConfig calendar, long time)
    {
        var slots = (calendar.WeeklyRotation?.Weeks ?? []).SelectMany(week =>
            week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents)
        );
        foreach (var id in slots.Where(slot => !slot.IsBoardEvent).Select(slot => slot.EventID).Distinct())
            if (FeatureCalendarResolver.ResolveRecurringEvent(calendar, id, time) is { } turn && turn.StartTime <= time)
                yield return new UpcomingEventRun(UpcomingEventRun.EventKind, $"{id}", turn.StartTime, turn.EndTime);
        if (FeatureCalendarResolver.ResolveBoardWeek(calendar, time) is { } week && week.EventStartMs <= time)
            yield return new UpcomingEventRun(
                UpcomingEventRun.BoardWeekKind,
                $"{week.BoardEventIndex}",
                week.EventStartMs,
                week.EventStartMs + week.EventDurationMs
            );
        if (FeatureCalendarResolver.ResolveOffer(calendar, time, popupOffersEntity: null) is { } offer)
            yield return new UpcomingEventRun(UpcomingEventRun.OfferKind, offer.OfferID, offer.StartTime, offer.EndTime);
        foreach (
            var (kind, cycle) in new[]
            {
                (UpcomingEventRun.SeasonKind, calendar.SeasonPassCycle),
                (UpcomingEventRun.AlbumKind, calendar.CardCollectionCycle),
            }
        )
            if (FeatureCalendarResolver.ResolveSeason(cycle, time) is { } season && time < season.EndTime)
                yield return new UpcomingEventRun(kind, season.ContentLabel, season.StartTime, season.EndTime);
    }
}
