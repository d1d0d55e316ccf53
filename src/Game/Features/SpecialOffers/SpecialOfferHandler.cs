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
        GameRoot.Instance?.SpecialOffersConfig is { } planned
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
        if (isUsingFallbackConfig || SpecialOfferConfig.LastKnownServerTimeMs == 0)
            return;
        _secondsSinceOfferUpdate = 0;
        GrantPostponedEventItems();
        StartAndEndOffers();
    }

    /// <summary>
    /// Returns the active offers: one without an event and, for each event, one that opens automatically and one that the event opens.
    /// </summary>
    public List<SpecialOffer> GetActiveOffers()
    {
        List<SpecialOffer> activeOffers = [];
        if (!IAPController.CanTakePayments || CurrentGame.Player is not { } player)
            return activeOffers;
        int lowestLevel = Math.Max(MinPlayerLevel, GameRoot.Instance.SpecialOffersConfig?.DownloadLevel ?? 0);
        foreach (var savedOffer in SavedOffers.Offers)
        {
            if (!savedOffer.IsRunning() || !savedOffer.HasClaimablePackage())
                continue;
            var offer = FindOfferConfig(savedOffer.OfferID);
            if (offer == null || offer.Type != savedOffer.Type)
                continue;
            var isLevelTooLow = player.User.Level < Math.Max(lowestLevel, offer.UnlockLevel);
            if (isLevelTooLow || !CanShowOffer(offer, savedOffer))
                continue;
            var isReplacedByOtherOffer = activeOffers.Exists(other => AreOffersMutuallyExclusive(other, offer, savedOffer));
            if (!isReplacedByOtherOffer)
                activeOffers.Add(new(offer, savedOffer));
        }
        return activeOffers;
    }

    private static bool CanShowOffer(SpecialOfferConfig offer, SpecialOfferEntity savedOffer)
    {
        if (!offer.HasPopupAndIconViews())
            return false;
        var isEventInactive = offer.IsForRecurringEvent() && offer.FindEventHandler() is not { IsActive: true };
        return !isEventInactive && !HasEmptyPackage(offer, savedOffer);
    }

    private static bool HasEmptyPackage(SpecialOfferConfig offer, SpecialOfferEntity savedOffer)
    {
        for (int package = 0; package < offer.GetPackageCount(); package++)
            if (savedOffer.GetPackageContents(offer, package).IsEmpty)
                return true;
        return false;
    }

    private static bool AreOffersMutuallyExclusive(SpecialOffer other, SpecialOfferConfig offer, SpecialOfferEntity savedOffer)
    {
        if (!offer.IsForRecurringEvent())
            return !other.Config.IsForRecurringEvent();
        return other.SavedOffer.FeatureID == savedOffer.FeatureID && other.SavedOffer.IsSpecialOffer == savedOffer.IsSpecialOffer;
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
