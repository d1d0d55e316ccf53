/*
 * Filters the saved offers and pairs each one that passes with its configuration. GetActiveOffers
 * checks the time, the unclaimed packages, the type and the level, and CanShowOffer checks the
 * views, the event and the contents. Only then is an offer compared with those already accepted,
 * so the order in the save decides which of two rivals is shown. The list is built anew at each
 * call.
 */
namespace RibbonRoom;

// Determines which of the started offers the player can see, and which of them exclude each other.
public sealed partial class SpecialOfferHandler
{
    /// <summary>
    /// Returns the active offers: one without an event and, for each event, one that opens automatically and one that the event opens.
    /// </summary>
    public List<SpecialOffer> GetActiveOffers()
    {
        List<SpecialOffer> activeOffers = [];
        if (!IAPController.CanTakePayments || CurrentGame.Player is not { } player)
            return activeOffers;
        int lowestLevel = Math.Max(MinPlayerLevel, Schedule.Offers.DownloadLevel);
        foreach (var savedOffer in SavedOffers.Offers)
        {
            if (!savedOffer.IsRunning() || !savedOffer.HasClaimablePackage())
                continue;
            var offer = FindOfferConfig(savedOffer.OfferID);
            // The claimed packages were saved for the old type, so they can't be matched to the
            // packages of a changed one.
            if (offer == null || offer.Type != savedOffer.Type)
                continue;
            // The highest of the three levels counts: with 5, 8 and an unlock level of 12, the
            // player needs level 12.
            var isLevelTooLow = player.User.Level < Math.Max(lowestLevel, offer.UnlockLevel);
            if (isLevelTooLow || !CanShowOffer(offer, savedOffer))
                continue;
            // Offers that failed a check above never reach the list, so a hidden offer can't
            // displace a visible one.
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
        // An event that isn't found counts as inactive.
        var isEventInactive = offer.IsForRecurringEvent() && offer.FindEventHandler() is not { IsActive: true };
        return !isEventInactive && !HasEmptyPackage(offer, savedOffer);
    }

    /// <summary>
    /// A single empty package hides the whole offer. Gifts promised in the save count before the
    /// configured ones.
    /// </summary>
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
        // One event can show a special and a non-special offer together, but a second special one
        // is dropped.
        return other.SavedOffer.FeatureID == savedOffer.FeatureID && other.SavedOffer.IsSpecialOffer == savedOffer.IsSpecialOffer;
    }
}
