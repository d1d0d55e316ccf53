namespace Workbench;

/// <summary>The event runs that the calendar plans. A missing duration counts as one day, so that it is reported.</summary>
internal sealed class PlannedEventRuns
{
    private readonly FeatureCalendarConfig _calendar,
        _calendarWithDurations;

    public PlannedEventRuns(FeatureCalendarConfig calendar)
    {
        _calendar = calendar;
        _calendarWithDurations = SaveCopier.CreateCopy(calendar);
        foreach (var part in _calendarWithDurations.WeeklyRotation?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
        foreach (var part in _calendarWithDurations.OfferCalendar?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
    }

    public List<UpcomingEventRun> GetRunsAt(long timeMs) => [.. GetRunsAt(_calendarWithDurations, timeMs)];

    public bool HasDurationInCalendar(UpcomingEventRun eventRun, long timeMs) => GetRunsAt(_calendar, timeMs).Any(eventRun.IsSameEvent);

    private static IEnumerable<UpcomingEventRun> GetRunsAt(FeatureCalendarConfig calendar, long timeMs)
    {
        var weeks = calendar.WeeklyRotation?.Weeks ?? [];
        var slots = weeks.SelectMany(week => week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents));
        foreach (var id in slots.Where(slot => !slot.IsBoardEvent).Select(slot => slot.EventID).Distinct())
            if (FeatureCalendar.FindScheduledRecurringEvent(calendar, id, timeMs) is { } eventRun && eventRun.StartMs <= timeMs)
                yield return new UpcomingEventRun(UpcomingEventRun.EventKind, $"{id}", eventRun.StartMs, eventRun.EndMs);
        if (FeatureCalendar.FindScheduledBoardWeek(calendar, timeMs) is { } boardWeek && boardWeek.EventStartMs <= timeMs)
        {
            var end = boardWeek.EventStartMs + boardWeek.EventDurationMs;
            yield return new UpcomingEventRun(UpcomingEventRun.BoardWeekKind, $"{boardWeek.BoardEventIndex}", boardWeek.EventStartMs, end);
        }
        if (FeatureCalendar.FindScheduledOffer(calendar, timeMs, popupOffersEntity: null) is { } offer)
            yield return new UpcomingEventRun(UpcomingEventRun.OfferKind, offer.OfferID, offer.StartMs, offer.EndMs);
        if (FeatureCalendar.FindScheduledSeason(calendar.SeasonPassCycle, timeMs) is { } season && timeMs < season.EndMs)
            yield return new UpcomingEventRun(UpcomingEventRun.SeasonKind, season.ContentLabel, season.StartMs, season.EndMs);
        if (FeatureCalendar.FindScheduledSeason(calendar.CardCollectionCycle, timeMs) is { } album && timeMs < album.EndMs)
            yield return new UpcomingEventRun(UpcomingEventRun.AlbumKind, album.ContentLabel, album.StartMs, album.EndMs);
    }
}
