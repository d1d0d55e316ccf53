namespace RibbonRoom;

/// <summary>
/// Knows which offers are running: one of the calendar's at most, and those that belong to a running event. Their icons stand at home.
/// </summary>
public sealed partial class SpecialOfferHandler : FeatureHandlerBase, IFeatureIconHandler, IPopupHandler
{
    private const float LookSeconds = 0.5f;
    private const int LowestLevel = 2;

    /// <summary>The offers that have been shown since the start. Each comes by itself once, and again when it returns.</summary>
    private readonly HashSet<string> _seen = [];

    private float _secondsSinceLook = LookSeconds;

    public SpecialOfferHandler() => ID = FeatureIDs.SpecialOffers;

    public static SpecialOfferHandler? Current => CurrentGame.Features?.GetHandler<SpecialOfferHandler>();

    public override bool IsActive => GetActiveOffers().Count > 0;

    /// <summary>The calendar's offer.</summary>
    public SpecialOffer? ActiveOffer => Find(offer => !offer.Config.IsTiedToEvent());

    private static IEnumerable<SpecialOfferConfig> Offers =>
        MasterController.Instance?.SpecialOffersConfig is { } planned
            ? planned
                .SpecialOffers.Concat(planned.FeatureOffers)
                .Where(offer => offer.Active && offer.Packages.Count >= offer.GetPackageCount())
            : [];

    private static PopupOffersEntity Record => CurrentGame.Player!.GetOffers();

    public override void Process()
    {
        if (
            (_secondsSinceLook += Time.Delta) < LookSeconds
            || SpecialOffersFeature.Config.IsAwaited
            || RemoteFeatures.FeatureCalendar.IsAwaited
            || SpecialOfferConfig.ServerTime == 0
        )
            return;
        _secondsSinceLook = 0;
        SupplyEvents();
        ArrangeSpecialOffers();
    }

    public PopupRequest? GetPopup() =>
        Find(offer => offer.Config.IsSpecial && offer.Record.IsBelowCap() && !_seen.Contains(offer.Config.OfferID)) is { } fresh
            ? new(PopupPriority.Offer, () => SpecialOfferPopup.Open(fresh, SpecialOfferTrigger.AutoPopup))
            {
                Key = fresh.Config.OfferID,
                // Near its end it goes before the starter pack, which comes back each day: who comes home once a day would hardly see it.
                Order =
                    fresh.Record.FirstSeenTime == 0 && fresh.Record.GetRemainingTime() < DateUtils.OneDayInMilliSeconds * 3 / 2 ? -2 : 0,
            }
            : null;

    /// <summary>Of the offers without an event only the first, and for each event one that comes by itself and one that it leads to.</summary>
    public List<SpecialOffer> GetActiveOffers()
    {
        List<SpecialOffer> active = [];
        if (!IAPController.TakesPayments || CurrentGame.Player is not { } player)
            return active;
        int lowestLevel = Math.Max(LowestLevel, MasterController.Instance.SpecialOffersConfig?.DownloadLevel ?? 0);
        foreach (var record in Record.Offers)
        {
            if (
                record.IsRunning()
                && record.HasAnythingLeft()
                && FindConfig(record.OfferID) is { } offer
                && offer.Type == record.Type
                && player.User.Level >= Math.Max(lowestLevel, offer.UnlockLevel)
                && offer.HasLook()
                && !Enumerable.Range(0, offer.GetPackageCount()).Any(package => record.ContentsOf(offer, package).IsEmpty)
                && (!offer.IsTiedToEvent() || offer.FindEvent() is { IsActive: true })
                && !active.Exists(other =>
                    offer.IsTiedToEvent()
                        ? (other.Record.FeatureID, other.Record.IsSpecialOffer) == (record.FeatureID, record.IsSpecialOffer)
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

    public SpecialOffer? FindByID(string offerID) => Find(offer => offer.Config.OfferID == offerID);

    public string? GetIconView(FeatureIconPosition place) => GetFurtherIconView(place, 0);

    /// <summary>The calendar's offer stands on one side, those of events on the other.</summary>
    public string? GetFurtherIconView(FeatureIconPosition place, int number)
    {
        if (place is not (FeatureIconPosition.HomeLeft or FeatureIconPosition.HomeRight))
            return null;
        foreach (var (config, record) in GetActiveOffers())
            if (config.IsSpecial && record.FirstSeenTime > 0 && config.IsTiedToEvent() == (place == FeatureIconPosition.HomeLeft) && number-- == 0)
                return config.ContentLabel + "Icon";
        return null;
    }

    /// <summary>After a purchase or a gift. While something is left to take, the offer opens again.</summary>
    public void Claim(SpecialOfferConfig offer, int package)
    {
        if (Record.Offers.Find(record => record.OfferID == offer.OfferID) is not { Ended: false } record)
            return;
        if (record.Claim(package, offer.ClaimLimit))
            SetEnded(record);
        else if (record.HasGifts() && record.HasAnythingLeft())
            OpenLater(offer, SpecialOfferTrigger.None);
        SaveBoard();
    }

    internal void MarkSeen(SpecialOfferConfig offer) => _seen.Add(offer.OfferID);

    /// <summary>It follows what she has open: a gift at once, an event's offer after the news.</summary>
    private void OpenLater(SpecialOfferConfig offer, SpecialOfferTrigger trigger)
    {
        var rank = trigger == SpecialOfferTrigger.None ? PopupPriority.Hers : PopupPriority.Offer;
        var screen = offer.IsSpecial || CurrentGame.IsHomeChosen ? ScreenType.Meta : ScreenType.Gameplay;
        PopupManager.OpenLater(new(rank, Open) { Key = typeof(SpecialOfferPopup), Screen = screen });

        void Open()
        {
            if (FindByID(offer.OfferID) is { } still)
                SpecialOfferPopup.Open(still, trigger);
        }
    }

    internal static SpecialOfferConfig? FindConfig(string? offerID) => Offers.FirstOrDefault(offer => offer.OfferID == offerID);
}
