namespace RibbonRoom;

/// <summary>
/// Knows which offers are running: one of the calendar's at most, and those that belong to a running event. Their icons stand at home.
/// </summary>
public sealed partial class SpecialOfferHandler : FeatureHandlerBase, IFeatureIconHandler, IPopupHandler
{
    private const float UpdateIntervalSeconds = 0.5f;
    private const int MinPlayerLevel = 2;

    /// <summary>The offers that have been shown since the start. Each comes by itself once, and again when it returns.</summary>
    private readonly HashSet<string> _shownOfferIds = [];

    private float _secondsSinceUpdate = UpdateIntervalSeconds;

    public SpecialOfferHandler() => ID = FeatureIDs.SpecialOffers;

    public static SpecialOfferHandler? Current => CurrentGame.Features?.GetHandler<SpecialOfferHandler>();

    public override bool IsActive => GetActiveOffers().Count > 0;

    /// <summary>The calendar's offer.</summary>
    public SpecialOffer? ActiveCalendarOffer => Find(offer => !offer.Config.IsTiedToEvent());

    private static IEnumerable<SpecialOfferConfig> ConfiguredOffers =>
        MasterController.Instance?.SpecialOffersConfig is { } planned
            ? planned
                .SpecialOffers.Concat(planned.FeatureOffers)
                .Where(offer => offer.Active && offer.Packages.Count >= offer.GetPackageCount())
            : [];

    private static PopupOffersEntity SavedOffers => CurrentGame.Player!.GetOffers();

    public override void UpdateFeature()
    {
        _secondsSinceUpdate += Time.DeltaSeconds;
        if (_secondsSinceUpdate < UpdateIntervalSeconds)
            return;
        var isUsingFallbackConfig = SpecialOffersFeature.Config.IsUsingFallback || RemoteFeatures.FeatureCalendar.IsUsingFallback;
        if (isUsingFallbackConfig || SpecialOfferConfig.ServerTime == 0)
            return;
        _secondsSinceUpdate = 0;
        GrantWaitingEventItems();
        UpdateOffers();
    }

    public PopupRequest? GetDuePopup()
    {
        if (Find(IsUnshownSpecialOffer) is not { } offer)
            return null;
        var isUnseenNearItsEnd =
            offer.SavedOffer.FirstSeenTime == 0 && offer.SavedOffer.GetRemainingMs() < DateUtils.OneDayInMilliSeconds * 3 / 2;
        return new(PopupPriority.Offer, () => SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.AutoPopup))
        {
            PopupKey = offer.Config.OfferID,
            // Near its end it goes before the starter pack, which comes back each day: who comes home once a day would hardly see it.
            OrderWithinPriority = isUnseenNearItsEnd ? -2 : 0,
        };

        bool IsUnshownSpecialOffer(SpecialOffer offer) =>
            offer.Config.IsSpecial && offer.SavedOffer.CanBeShownAgain() && !_shownOfferIds.Contains(offer.Config.OfferID);
    }

    /// <summary>Of the offers without an event only the first, and for each event one that comes by itself and one that it leads to.</summary>
    public List<SpecialOffer> GetActiveOffers()
    {
        List<SpecialOffer> activeOffers = [];
        if (!IAPController.CanTakePayments || CurrentGame.Player is not { } player)
            return activeOffers;
        int lowestLevel = Math.Max(MinPlayerLevel, MasterController.Instance.SpecialOffersConfig?.DownloadLevel ?? 0);
        foreach (var savedOffer in SavedOffers.Offers)
        {
            if (!savedOffer.IsRunning() || !savedOffer.HasClaimablePackage())
                continue;
            var offer = FindOfferConfig(savedOffer.OfferID);
            if (offer == null || offer.Type != savedOffer.Type || !offer.HasRequiredViews())
                continue;
            if (player.User.Level < Math.Max(lowestLevel, offer.UnlockLevel))
                continue;
            if (offer.IsTiedToEvent() && offer.FindEvent() is not { IsActive: true })
                continue;
            if (HasEmptyPackage(offer, savedOffer) || activeOffers.Exists(other => TakesSamePlace(other, offer, savedOffer)))
                continue;
            activeOffers.Add(new(offer, savedOffer));
        }
        return activeOffers;
    }

    private static bool HasEmptyPackage(SpecialOfferConfig offer, SpecialOfferEntity savedOffer)
    {
        for (int package = 0; package < offer.GetPackageCount(); package++)
            if (savedOffer.GetPackageContents(offer, package).IsEmpty)
                return true;
        return false;
    }

    private static bool TakesSamePlace(SpecialOffer other, SpecialOfferConfig offer, SpecialOfferEntity savedOffer)
    {
        if (!offer.IsTiedToEvent())
            return !other.Config.IsTiedToEvent();
        return other.SavedOffer.FeatureID == savedOffer.FeatureID && other.SavedOffer.IsSpecialOffer == savedOffer.IsSpecialOffer;
    }

    public SpecialOffer? Find(Predicate<SpecialOffer> match)
    {
        var activeOffers = GetActiveOffers();
        var index = activeOffers.FindIndex(match);
        return index >= 0 ? activeOffers[index] : null;
    }

    public SpecialOffer? FindOfferById(string offerID) => Find(offer => offer.Config.OfferID == offerID);

    public string? GetIconViewName(FeatureIconPosition position) => GetAdditionalIconViewName(position, 0);

    /// <summary>The calendar's offer stands on one side, those of events on the other.</summary>
    public string? GetAdditionalIconViewName(FeatureIconPosition position, int number)
    {
        if (position is not (FeatureIconPosition.HomeLeft or FeatureIconPosition.HomeRight))
            return null;
        var isSideOfEvents = position == FeatureIconPosition.HomeLeft;
        var offersOnThisSide = GetActiveOffers()
            .FindAll(offer =>
                offer.Config.IsSpecial && offer.SavedOffer.FirstSeenTime > 0 && offer.Config.IsTiedToEvent() == isSideOfEvents
            );
        return number < offersOnThisSide.Count ? offersOnThisSide[number].Config.ContentLabel + "Icon" : null;
    }

    /// <summary>After a purchase or a gift. While something is left to take, the offer opens again.</summary>
    public void ClaimPackage(SpecialOfferConfig offer, int packageIndex)
    {
        if (FindSavedOffer(offer.OfferID) is not { Ended: false } savedOffer)
            return;
        var isOfferOver = savedOffer.ClaimPackage(packageIndex, offer.ClaimLimit);
        if (isOfferOver)
            EndOffer(savedOffer);
        else if (savedOffer.HasGifts() && savedOffer.HasClaimablePackage())
            OpenPopupLater(offer, SpecialOfferOpenReason.None);
        SaveBoard();
    }

    internal void MarkOfferAsShown(SpecialOfferConfig offer) => _shownOfferIds.Add(offer.OfferID);

    /// <summary>It follows what she has open: a gift at once, an event's offer after the news.</summary>
    private void OpenPopupLater(SpecialOfferConfig offer, SpecialOfferOpenReason openReason)
    {
        var rank = openReason == SpecialOfferOpenReason.None ? PopupPriority.Hers : PopupPriority.Offer;
        var screen = offer.IsSpecial || CurrentGame.IsHomeScreenSelected ? ScreenType.Meta : ScreenType.Gameplay;
        PopupManager.OpenWhenIdle(new(rank, Open) { PopupKey = typeof(SpecialOfferPopup), RequiredScreen = screen });

        void Open()
        {
            if (FindOfferById(offer.OfferID) is { } activeOffer)
                SpecialOfferPopup.Open(activeOffer, openReason);
        }
    }

    internal static SpecialOfferConfig? FindOfferConfig(string? offerID) =>
        ConfiguredOffers.FirstOrDefault(offer => offer.OfferID == offerID);
}
