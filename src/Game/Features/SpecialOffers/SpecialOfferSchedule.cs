namespace RibbonRoom;

/// <summary>
/// Knows when each offer can start: at the times that the feature calendar has planned, or else at those in the offer's config.
/// </summary>
/// <param name="offers">The offers for this player. The schedule may remove and activate some of them.</param>
public sealed partial class SpecialOfferSchedule(SpecialOffersConfig offers)
{
    private static readonly PlannedOfferTimes Never = new(0, 0);

    private readonly Dictionary<SpecialOfferConfig, PlannedOfferTimes> _plannedTimes = [];

    public SpecialOffersConfig Offers { get; } = offers;

    /// <summary>
    /// Plans the calendar's current offer, and switches off the others. If the calendar has no offer now, nothing changes.
    /// </summary>
    public void PlanOfferOfCalendar(FeatureCalendarConfig calendar, PopupOffersEntity? savedOffers)
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (FeatureCalendar.FindScheduledOffer(calendar, now) is not { } planned)
            return;
        savedOffers?.CountSeasonalOffer(planned, now);
        foreach (var offer in Offers.SpecialOffers)
            _plannedTimes[offer] = offer.OfferID == planned.OfferID ? new(planned.StartMs, planned.EndMs) : Never;
    }

    /// <summary>Plans an offer for the given times instead of those in its config.</summary>
    public void PlanOffer(SpecialOfferConfig offer, long startMs, long endMs) => _plannedTimes[offer] = new(startMs, endMs);

    /// <summary>Returns the time window in which the offer can start now, or null. Planned times replace the first configured window.</summary>
    public OfferTimeWindow? FindActiveTimeWindow(SpecialOfferConfig offer)
    {
        var plannedTimes = _plannedTimes.TryGetValue(offer, out var times) ? times : (PlannedOfferTimes?)null;
        var windows = (offer.OfferSchedule?.ActiveDates ?? []).Select(
            (window, index) => new OfferTimeWindow(window, index == 0 ? plannedTimes : null)
        );
        if (offer.UseFeatureTime && plannedTimes != Never)
            return windows.FirstOrDefault();
        var now = OfferTimeWindowConfig.GetCurrentLocalOrServerTimeMs(useServerTime: !offer.UseFeatureTime);
        return windows.FirstOrDefault(window => window.IncludesTime(now));
    }

    /// <summary>Returns when the offer would end if the player saw it for the first time now, or null outside its time windows.</summary>
    public long? GetOfferEndTimeMsIfShownNow(SpecialOfferConfig offer) =>
        FindActiveTimeWindow(offer) is { } window
            ? SpecialOfferEntity.GetCurrentTimeMsForOffer(offer.UseFeatureTime) + window.Config.Duration * DateUtils.MsPerMinute
            : null;
}
