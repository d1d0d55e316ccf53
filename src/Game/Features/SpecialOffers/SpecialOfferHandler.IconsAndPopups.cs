namespace RibbonRoom;

// The icons of the offers, and the popups that open automatically.
public sealed partial class SpecialOfferHandler
{
    public string? GetIconViewName(FeatureIconPosition position) => GetAdditionalIconViewName(position, 0);

    /// <summary>Returns the view of an offer's icon. The calendar's offer and those of events are on different sides.</summary>
    public string? GetAdditionalIconViewName(FeatureIconPosition position, int iconNumber)
    {
        if (position is not (FeatureIconPosition.HomeLeft or FeatureIconPosition.HomeRight))
            return null;
        var isSideOfEvents = position == FeatureIconPosition.HomeLeft;
        var offersOnThisSide = GetActiveOffers()
            .FindAll(offer =>
                offer.Config.IsSpecial && offer.SavedOffer.FirstSeenTime > 0 && offer.Config.IsForRecurringEvent() == isSideOfEvents
            );
        return iconNumber < offersOnThisSide.Count ? offersOnThisSide[iconNumber].Config.ContentLabel + "Icon" : null;
    }

    public PopupRequest? GetDuePopupRequest()
    {
        if (FindOffer(IsUnshownSpecialOffer) is not { } offer)
            return null;
        const int normalOrder = 0,
            orderBeforeStarterPack = -2;
        var isUnseen = offer.SavedOffer.FirstSeenTime == 0;
        var isNearItsEnd = offer.SavedOffer.GetRemainingMs() < DateUtils.MsPerDay * 3 / 2;
        return new(PopupPriority.Offer, () => SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.AutoPopup))
        {
            PopupKey = offer.Config.OfferID,
            // An unseen offer that ends soon opens before the starter pack, which returns every day. Otherwise, a player who plays once a
            // day might only ever see the starter pack.
            OrderWithinPriority = isUnseen && isNearItsEnd ? orderBeforeStarterPack : normalOrder,
        };

        bool IsUnshownSpecialOffer(SpecialOffer offer) =>
            offer.Config.IsSpecial
            && offer.SavedOffer.CanPopupOpenAutomaticallyAgain()
            && !_offerIdsShownThisSession.Contains(offer.Config.OfferID);
    }

    internal void MarkOfferAsShown(SpecialOfferConfig offer) => _offerIdsShownThisSession.Add(offer.OfferID);

    /// <summary>Opens the offer when no other popup is open.</summary>
    private void QueueOfferPopup(SpecialOfferConfig offer, PopupPriority priority, SpecialOfferOpenReason openReason)
    {
        var screen = offer.IsSpecial || CurrentGame.IsHomeScreenSelected ? ScreenType.Meta : ScreenType.Gameplay;
        PopupManager.OpenWhenIdle(new(priority, Open) { PopupKey = typeof(SpecialOfferPopup), RequiredScreen = screen });

        void Open()
        {
            if (FindOfferById(offer.OfferID) is { } activeOffer)
                SpecialOfferPopup.Open(activeOffer, openReason);
        }
    }
}
