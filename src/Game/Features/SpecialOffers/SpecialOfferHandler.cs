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

    private float _secondsSinceOfferUpdate = OfferUpdateIntervalSeconds;

    public SpecialOfferHandler() => ID = FeatureIDs.SpecialOffers;

    public static SpecialOfferHandler? Current => CurrentGame.Features?.GetHandler<SpecialOfferHandler>();

    public override bool IsActive => GetActiveOffers().Count > 0;

    public SpecialOffer? ActiveScheduledOffer => FindOffer(offer => !offer.Config.IsForRecurringEvent());

    private static IEnumerable<SpecialOfferConfig> ConfiguredOffers =>
        GameRoot.Instance?.SpecialOfferSchedule.Offers is { } planned
            ? planned
                .SpecialOffers.Concat(planned.FeatureOffers)
                .Where(offer => offer.Active && offer.Packages.Count >= offer.GetPackageCount())
            : [];

    private static PopupOffersEntity SavedOffers => CurrentGame.Player!.GetPopupOffersEntity();

    public override void UpdateFeature()
    {
        _secondsSinceOfferUpdate += Time.DeltaSeconds;
        if (_secondsSinceOfferUpdate < OfferUpdateIntervalSeconds)
            return;
        var isUsingFallbackConfig =
            SpecialOffersFeature.RemoteConfig.IsUsingBuiltInFallback || RemoteFeatures.FeatureCalendar.IsUsingBuiltInFallback;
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

    internal static SpecialOfferConfig? FindOfferConfig(string? offerID) =>
        ConfiguredOffers.FirstOrDefault(offer => offer.OfferID == offerID);
}
