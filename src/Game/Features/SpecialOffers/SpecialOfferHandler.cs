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
        if (
            (_secondsSinceUpdate += Time.DeltaSeconds) < UpdateIntervalSeconds
            || SpecialOffersFeature.Config.IsUsingFallback
            || RemoteFeatures.FeatureCalendar.IsUsingFallback
            || SpecialOfferConfig.ServerTime == 0
        )
            return;
        _secondsSinceUpdate = 0;
        GrantWaitingEventItems();
        UpdateOffers();
    }

    public PopupRequest? GetDuePopup() =>
        Find(offer => offer.Config.IsSpecial && offer.SavedOffer.CanBeShownAgain() && !_shownOfferIds.Contains(offer.Config.OfferID))
            is { } fresh
            ? new(PopupPriority.Offer, () => SpecialOfferPopup.Open(fresh, SpecialOfferOpenReason.AutoPopup))
            {
                PopupKey = fresh.Config.OfferID,
                // Near its end it goes before the starter pack, which comes back each day: who comes home once a day would hardly see it.
                OrderWithinPriority =
                    fresh.SavedOffer.FirstSeenTime == 0 && fresh.SavedOffer.GetRemainingMs() < DateUtils.OneDayInMilliSeconds * 3 / 2
                        ? -2
                        : 0,
            }
            : null;

    /// <summary>Of the offers without an event only the first, and for each event one that comes by itself and one that it leads to.</summary>
    public List<SpecialOffer> GetActiveOffers()
    {
        List<SpecialOffer> active = [];
        if (!IAPController.CanTakePayments || CurrentGame.Player is not { } player)
            return active;
        int lowestLevel = Math.Max(MinPlayerLevel, MasterController.Instance.SpecialOffersConfig?.DownloadLevel ?? 0);
        foreach (var record in SavedOffers.Offers)
        {
            if (
                record.IsRunning()
                && record.HasClaimablePackage()
                && FindOfferConfig(record.OfferID) is { } offer
                && offer.Type == record.Type
                && player.User.Level >= Math.Max(lowestLevel, offer.UnlockLevel)
                && offer.HasRequiredViews()
                && !Enumerable.Range(0, offer.GetPackageCount()).Any(package => record.GetPackageContents(offer, package).IsEmpty)
                && (!offer.IsTiedToEvent() || offer.FindEvent() is { IsActive: true })
                && !active.Exists(other =>
                    offer.IsTiedToEvent()
                        ? (other.SavedOffer.FeatureID, other.SavedOffer.IsSpecialOffer) == (record.FeatureID, record.IsSpecialOffer)
                        : !other.Config.IsTiedToEvent()
                )
            )
                active.Add(new(offer, record));
        }

        return active;
    }

    public SpecialOffer? Find(Predicate<SpecialOffer> match)
    {
        var active = GetActiveOffers();
        return active.FindIndex(match) is >= 0 and var index ? active[index] : null;
    }

    public SpecialOffer? FindOfferById(string offerID) => Find(offer => offer.Config.OfferID == offerID);

    public string? GetIconViewName(FeatureIconPosition position) => GetAdditionalIconViewName(position, 0);

    /// <summary>The calendar's offer stands on one side, those of events on the other.</summary>
    public string? GetAdditionalIconViewName(FeatureIconPosition position, int number)
    {
        if (position is not (FeatureIconPosition.HomeLeft or FeatureIconPosition.HomeRight))
            return null;
        foreach (var (config, record) in GetActiveOffers())
            if (
                config.IsSpecial
                && record.FirstSeenTime > 0
                && config.IsTiedToEvent() == (position == FeatureIconPosition.HomeLeft)
                && number-- == 0
            )
                return config.ContentLabel + "Icon";
        return null;
    }

    /// <summary>After a purchase or a gift. While something is left to take, the offer opens again.</summary>
    public void ClaimPackage(SpecialOfferConfig offer, int packageIndex)
    {
        if (SavedOffers.Offers.Find(record => record.OfferID == offer.OfferID) is not { Ended: false } record)
            return;
        if (record.ClaimPackage(packageIndex, offer.ClaimLimit))
            EndOffer(record);
        else if (record.HasGifts() && record.HasClaimablePackage())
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
            if (FindOfferById(offer.OfferID) is { } still)
                SpecialOfferPopup.Open(still, openReason);
        }
    }

    internal static SpecialOfferConfig? FindOfferConfig(string? offerID) =>
        ConfiguredOffers.FirstOrDefault(offer => offer.OfferID == offerID);
}
