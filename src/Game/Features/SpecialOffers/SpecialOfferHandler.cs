/*
 * Keeps the player's special offers up to date and answers lookups of them. UpdateFeature
 * periodically grants postponed event items, then starts and ends offers. Lookups by id or
 * condition go through FindOffer, which searches only active offers, while FindOfferConfig
 * searches the switched-on configs of the schedule, whether or not an offer is running.
 */
namespace RibbonRoom;

/// <summary>Finds the active offers: at most one from the calendar, and those of active events.</summary>
public sealed partial class SpecialOfferHandler : FeatureHandlerBase, IFeatureWithIcons, IAutoPopupHandler
{
    private const float OfferUpdateIntervalSeconds = 0.5f;
    private const int MinPlayerLevel = 2;

    /// <summary>
    /// The ids of the offers that were shown since the game was launched. They don't open automatically again, unless the offer has ended
    /// and started again.
    /// </summary>
    private readonly HashSet<string> _offerIdsShownThisSession = [];

    /// <summary>
    /// Starts at the full interval, so the first update doesn't wait half a second.
    /// </summary>
    private float _secondsSinceOfferUpdate = OfferUpdateIntervalSeconds;

    public SpecialOfferHandler(SpecialOfferSchedule schedule)
    {
        ID = FeatureIDs.SpecialOffers;
        Schedule = schedule;
    }

    public static SpecialOfferHandler? Current => CurrentGame.Features?.GetHandler<SpecialOfferHandler>();

    public override bool IsActive => GetActiveOffers().Count > 0;

    public SpecialOffer? ActiveScheduledOffer => FindOffer(offer => !offer.Config.IsForRecurringEvent());

    public SpecialOfferSchedule Schedule { get; }

    /// <summary>
    /// Evaluated anew on each enumeration, so it sees offers that the schedule has removed or
    /// activated. An offer with fewer packages than GetPackageCount asks for is left out, as the
    /// popup reads a package for each visible view.
    /// </summary>
    private IEnumerable<SpecialOfferConfig> ConfiguredOffers =>
        Schedule
            .Offers.SpecialOffers.Concat(Schedule.Offers.FeatureOffers)
            .Where(offer => offer.Active && offer.Packages.Count >= offer.GetPackageCount());

    private static PopupOffersEntity SavedOffers => CurrentGame.Player!.GetPopupOffersEntity();

    public override void UpdateFeature()
    {
        _secondsSinceOfferUpdate += Time.DeltaSeconds;
        if (_secondsSinceOfferUpdate < OfferUpdateIntervalSeconds)
            return;
        var isUsingFallbackConfig =
            SpecialOffersFeature.RemoteConfig.IsUsingBuiltInFallback || RemoteFeatures.FeatureCalendar.IsUsingBuiltInFallback;
        // Returns before the timer is reset, so the check repeats every frame and offers update as
        // soon as downloaded configs and a server time are there.
        if (isUsingFallbackConfig || Installation.LastKnownServerTimeMs == 0)
            return;
        _secondsSinceOfferUpdate = 0;
        GrantPostponedEventItems();
        StartAndEndOffers();
    }

    public SpecialOffer? FindOffer(Predicate<SpecialOffer> isMatch)
    {
        var activeOffers = GetActiveOffers();
        var index = activeOffers.FindIndex(isMatch);
        return index >= 0 ? activeOffers[index] : null;
    }

    public SpecialOffer? FindOfferById(string offerID) => FindOffer(offer => offer.Config.OfferID == offerID);

    internal SpecialOfferConfig? FindOfferConfig(string? offerID) => ConfiguredOffers.FirstOrDefault(offer => offer.OfferID == offerID);
}
