/*
 * Collects, as a lazy sequence, the turns that the running game shows or has active: events, board
 * week, season, album, treasure trail and offers. Find reads the handlers of CurrentGame, whose
 * features must be loaded by then, and goes to FindOffers last. Enumerating it has an effect on
 * the game, since FindOffers marks offers as seen to get from one to the next, so a second pass
 * may give fewer of them.
 */
namespace Workbench;

/// <summary>What the running game has for its player.</summary>
internal static class ShownTurns
{
    /// <summary>An offer that is gone sooner was hardly meant so.</summary>
    private const int ShortestOfferMinutes = 12 * 60;

    public static IEnumerable<UpcomingEventRun> Find()
    {
        var features = CurrentGame.Features!;
        foreach (var shown in features.GetHandlers<RecurringEventHandlerBase>())
            if (shown.GetIconView(FeatureIconPosition.HomeLeft) != null || shown.GetPopup() != null)
                yield return new UpcomingEventRun(UpcomingEventRun.Event, $"{shown.ID}", shown.Config.StartTime, shown.Config.EndTime);
        var boards = features.BoardWeekHandler;
        if (boards.IsEventPlayable() && boards.Running is { } week)
            yield return new UpcomingEventRun(UpcomingEventRun.BoardWeek, $"{week.Index}", week.EventStartUnix, week.EventFinishUnix());
        if (CurrentGame.Season is { Config: var season })
            yield return Numbered(season.ID, new(UpcomingEventRun.Season, season.ContentLabel, season.StartTime, season.EndTime));
        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { Album: var album })
            yield return Numbered(album.ID, new(UpcomingEventRun.Album, album.ContentLabel, album.StartTime, album.EndTime));
        if (EndlessTreasureOfferHandler.Current is { IsActive: true } trail)
            yield return new UpcomingEventRun(
                UpcomingEventRun.Trail,
                trail.IsFashionActive ? "fashion_treasure" : "endless",
                CurrentGame.Player!.User.EndlessTreasureCycleStart,
                trail.CycleEnd
            );
        foreach (var offer in FindOffers())
            yield return offer;
    }

    /// <summary>Whoever plans prizes for this turn alone needs the number.</summary>
    private static UpcomingEventRun Numbered(int id, UpcomingEventRun turn) => turn with { Remark = $"its ID is {id}" };

    /// <summary>Those that come up by themselves.</summary>
    private static IEnumerable<UpcomingEventRun> FindOffers()
    {
        // MarkSeen is what lets GetPopup go on to another offer; without it the loop would meet
        // the same id again.
        while (SpecialOfferHandler.Current is { } offers && offers.GetPopup()?.Key is string id)
        {
            var (offer, record) = offers.FindByID(id)!.Value;
            offers.MarkSeen(offer);
            // A TimeStart that is no number leaves start at 0.
            _ = long.TryParse(record.TimeStart, out var start);
            var end = Math.Min(record.CalculatedEndTimeMillis, offer.GetEndFromFirstShowing() ?? 0);
            var (turn, minutes) = (new UpcomingEventRun(UpcomingEventRun.Offer, id, start, end), offer.GetActiveScheduleItem()?.Duration);
            // With 360 minutes an offer is flagged, with 720 it is not. Without a schedule item
            // minutes is null, the comparison is false and the turn stays as it is.
            if (minutes < ShortestOfferMinutes)
                turn = turn with { IsMissed = true, Remark = $"its Duration is {minutes} minutes in {MissingEventReason.PlaceOf(turn)}" };
            // Offers tied to an event are marked seen like the rest, but not listed.
            if (!offer.IsTiedToEvent())
                yield return turn;
        }
    }
}
