namespace Workbench;

/// <summary>
/// The event runs that the calendar plans. A calendar part without a duration counts as one day, so that the missing value is reported.
/// </summary>
internal sealed class PlannedEventRuns
{
    private readonly FeatureCalendarConfig _calendar,
        _calendarWithDurations;

    public PlannedEventRuns(FeatureCalendarConfig calendar)
    {
        _calendar = calendar;
        _calendarWithDurations = SaveSnapshot.CreateSnapshot(calendar);
        foreach (var part in _calendarWithDurations.WeeklyRotation?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
        foreach (var part in _calendarWithDurations.OfferCalendar?.Weeks.SelectMany(week => week.Parts) ?? [])
            part.DurationDays = Math.Max(1, part.DurationDays);
    }

    public List<UpcomingEventRun> GetRunsAt(long time) => [.. GetRunsAt(_calendarWithDurations, time)];

    public bool HasDurationInCalendar(UpcomingEventRun eventRun, long time) => GetRunsAt(_calendar, time).Any(eventRun.IsSameEvent);

    private static IEnumerable<UpcomingEventRun> GetRunsAt(FeatureCalendarConfig calendar, long time)
    {
        var weeks = calendar.WeeklyRotation?.Weeks ?? [];
        var slots = weeks.SelectMany(week => week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents));
        foreach (var id in slots.Where(slot => !slot.IsBoardEvent).Select(slot => slot.EventID).Distinct())
            if (FeatureCalendar.FindScheduledRecurringEvent(calendar, id, time) is { } eventRun && eventRun.StartMs <= time)
                yield return new UpcomingEventRun(UpcomingEventRun.EventKind, $"{id}", eventRun.StartMs, eventRun.EndMs);
        if (FeatureCalendar.FindScheduledBoardWeek(calendar, time) is { } boardWeek && boardWeek.EventStartMs <= time)
        {
            var end = boardWeek.EventStartMs + boardWeek.EventDurationMs;
            yield return new UpcomingEventRun(UpcomingEventRun.BoardWeekKind, $"{boardWeek.BoardEventIndex}", boardWeek.EventStartMs, end);
        }
        if (FeatureCalendar.FindScheduledOffer(calendar, time, popupOffersEntity: null) is { } offer)
            yield return new UpcomingEventRun(UpcomingEventRun.OfferKind, offer.OfferID, offer.StartMs, offer.EndMs);
        if (FeatureCalendar.FindScheduledSeason(calendar.SeasonPassCycle, time) is { } season && time < season.EndMs)
            yield return new UpcomingEventRun(UpcomingEventRun.SeasonKind, season.ContentLabel, season.StartMs, season.EndMs);
        if (FeatureCalendar.FindScheduledSeason(calendar.CardCollectionCycle, time) is { } album && time < album.EndMs)
            yield return new UpcomingEventRun(UpcomingEventRun.AlbumKind, album.ContentLabel, album.StartMs, album.EndMs);
    }
}
