/*
 * Reads from the running game what the player can see now and returns it as event runs, so that it
 * can be compared with a plan. Recurring events, the board week, the season, the album and the
 * treasure trail are only read, but offers are stepped through by marking each as shown. The
 * result is lazy and this marking happens during enumeration, so enumerate it once and keep the
 * list. CurrentGame must already have its features.
 */
namespace Workbench;

/// <summary>Finds the event runs that the current game shows to the player.</summary>
internal static class PlayerVisibleEventRunFinder
{
    /// <summary>The minimum length of an offer. A shorter one is probably a mistake.</summary>
    private const int MinOfferDurationMinutes = 12 * 60;

    public static IEnumerable<UpcomingEventRun> FindEventRunsVisibleToPlayer()
    {
        var features = CurrentGame.Features!;
        // A handler alone does not prove that the event is visible; it needs an icon on the left
        // of the home screen or a popup that is due.
        foreach (var handler in features.GetHandlers<RecurringEventHandlerBase>())
            if (handler.GetIconViewName(FeatureIconPosition.HomeLeft) != null || handler.GetDuePopupRequest() != null)
                yield return new UpcomingEventRun(
                    UpcomingEventRun.KindForRecurringEvents,
                    $"{handler.ID}",
                    handler.CurrentRun.Schedule.StartMs,
                    handler.CurrentRun.Schedule.EndMs
                );
        var boardWeekHandler = features.BoardWeekHandler;
        // Both conditions are needed: the event must be playable, and there must be a
        // configuration to take the index and times from.
        if (boardWeekHandler.IsEventPlayable() && boardWeekHandler.RunningWeekConfig is { } week)
            yield return new UpcomingEventRun(
                UpcomingEventRun.KindForBoardWeeks,
                $"{week.Index}",
                week.EventStartUnix,
                week.GetEventEndUnixMs()
            );
        if (CurrentGame.Season is { Config: var season })
            yield return AddIdAsRemark(
                season.ID,
                new(UpcomingEventRun.KindForSeasons, season.ContentLabel, season.StartTime, season.EndTime)
            );
        if (CardAlbumManager.Current?.CurrentAlbum is { AlbumConfig: var album })
            yield return AddIdAsRemark(album.ID, new(UpcomingEventRun.KindForAlbums, album.ContentLabel, album.StartTime, album.EndTime));
        if (EndlessTreasureHandler.Current is { IsActive: true } trail)
            yield return new UpcomingEventRun(
                UpcomingEventRun.KindForTreasureTrails,
                trail.IsFashionTrail ? "fashion_treasure" : "endless",
                CurrentGame.Player!.User.EndlessTreasureCycleStart,
                trail.TrailEndTimeMs
            );
        foreach (var offer in FindAutoOpeningOffers())
            yield return offer;
    }

    /// <summary>Designers need the ID to plan rewards for a single event run.</summary>
    private static UpcomingEventRun AddIdAsRemark(int id, UpcomingEventRun eventRun) =>
        eventRun with
        {
            RemarkForDesigners = $"its ID is {id}",
        };

    /// <summary>Returns the offers that open automatically.</summary>
    private static IEnumerable<UpcomingEventRun> FindAutoOpeningOffers()
    {
        // Ends when there is no handler or no due popup with a text key. Each pass changes the
        // handler's state, so the loop moves on only because the offer is marked.
        while (SpecialOfferHandler.Current is { } handler && handler.GetDuePopupRequest()?.PopupKey is string dueOfferId)
        {
            var (offer, entity) = handler.FindOfferById(dueOfferId)!.Value;
            // When an offer is marked as shown, the handler continues with the next one.
            handler.MarkOfferAsShown(offer);
            // Offers that belong to a recurring event are still marked above, as otherwise they
            // would stay due and block those behind them; they are just not returned.
            if (!offer.IsForRecurringEvent())
                yield return CreateOfferRun(handler.Schedule, offer, entity);
        }
    }

    private static UpcomingEventRun CreateOfferRun(SpecialOfferSchedule schedule, SpecialOfferConfig offer, SpecialOfferEntity entity)
    {
        const long NoEnd = 0;
        // If TimeStart is not a number, TryParse sets start to 0 and the run is still reported.
        _ = long.TryParse(entity.TimeStart, out var start);
        var endIfShownNow = schedule.GetOfferEndTimeMsIfShownNow(offer);
        // The earlier end wins: a stored end of 5000 and a schedule end of 4000 give 4000. If the
        // schedule has no end, the result is 0, even if the entity has one.
        var end = endIfShownNow == null ? NoEnd : Math.Min(entity.CalculatedEndTimeMillis, endIfShownNow.Value);
        var eventRun = new UpcomingEventRun(UpcomingEventRun.KindForOffers, offer.OfferID, start, end);
        var minutes = schedule.FindActiveTimeWindow(offer)?.Config.Duration;
        // The limit is 720 minutes, so 719 is too short and 720 is not. Without an active window,
        // minutes is null, the comparison is false and the offer passes.
        var isTooShort = minutes < MinOfferDurationMinutes;
        if (!isTooShort)
            return eventRun;
        // Unlike a missing event, a short offer keeps its start and end, because the game does
        // show it.
        return eventRun with
        {
            IsNeverShownOrShownTooBriefly = true,
            RemarkForDesigners = $"its Duration is {minutes} minutes in {MissingEventExplainer.GetConfigPath(eventRun)}",
        };
    }
}
