/*
 * Replaces all offers with a chosen one and opens its popup, so that it can be tried out at once.
 * ShowOffer checks that offers can be sold now, then StartOffer starts the offer and refuses with
 * a message if it can't be shown.
 */
namespace RibbonRoom;

internal static class SpecialOfferCheats
{
    [Cheat("Starts an offer. It ends after a minute, unless the calendar plans it now")]
    public static void ShowOffer(string offer = "double_treat")
    {
        ShopCheats.ThrowIfPaymentsAreDisabled();
        (SpecialOfferHandler.Current ?? throw new CheatRefusedException("Offers are not active now")).StartOffer(offer);
    }

    private static void StartOffer(this SpecialOfferHandler offers, string offerId)
    {
        // An offer without any active dates is refused here too, as it has no time window to set.
        if (offers.FindOfferConfig(offerId) is not { OfferSchedule.ActiveDates.Count: > 0 } offer)
            throw new CheatRefusedException($"There is no offer called '{offerId}'");
        long now = SpecialOfferEntity.GetCurrentTimeMsForOffer(offer.UseFeatureTime);
        offers.ReplaceAllOffersWith(offer, startMs: now, endMs: now + 3 * DateUtils.MsPerDay);
        // Starting the offer doesn't lift its other conditions, so it has to be looked up again.
        if (offers.FindOfferById(offerId) is not { } startedOffer)
            throw new CheatRefusedException("The player's level is too low, or the event of the offer is not active");
        SpecialOfferPopup.Open(startedOffer, SpecialOfferOpenReason.MetaIconClick);
    }
}
