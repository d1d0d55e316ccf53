using System.Globalization;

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
        if (SpecialOfferHandler.FindOfferConfig(offerId) is not { OfferSchedule.ActiveDates: [var window, ..] } offer)
            throw new CheatRefusedException($"There is no offer called '{offerId}'");
        long now = SpecialOfferEntity.GetCurrentTimeMsForOffer(offer.UseFeatureTime);
        window.TimeStart = now.ToString(CultureInfo.InvariantCulture);
        window.TimeEnd = (now + 3 * DateUtils.MsPerDay).ToString(CultureInfo.InvariantCulture);
        offers.ReplaceAllOffersWith(offer);
        if (offers.FindOfferById(offerId) is not { } startedOffer)
            throw new CheatRefusedException("The player's level is too low, or the event of the offer is not active");
        SpecialOfferPopup.Open(startedOffer, SpecialOfferOpenReason.MetaIconClick);
    }
}
