using System.Globalization;

namespace RibbonRoom;

internal static class SpecialOfferCheats
{
    [Cheat("Opens an offer that is not due. Unless the calendar agrees, it ends after a minute")]
    public static void ShowOffer(string offer = "double_treat")
    {
        ShopCheats.RequirePaymentStore();
        (SpecialOfferHandler.Current ?? throw new CheatRefusedException("The offers do not run")).StartOffer(offer);
    }

    private static void StartOffer(this SpecialOfferHandler offers, string id)
    {
        if (SpecialOfferHandler.FindOfferConfig(id) is not { OfferSchedule.ActiveDates: [var window, ..] } offer)
            throw new CheatRefusedException($"There is no offer called '{id}'");
        long now = SpecialOfferConfig.GetOfferClockTime(offer.UseFeatureTime);
        window.TimeStart = now.ToString(CultureInfo.InvariantCulture);
        window.TimeEnd = (now + 3 * DateUtils.OneDayInMilliSeconds).ToString(CultureInfo.InvariantCulture);
        offers.ReplaceAllOffersWith(offer);
        if (offers.FindOfferById(id) is not { } startedOffer)
            throw new CheatRefusedException("The player's level is too low, or the offer's event does not run");
        SpecialOfferPopup.Open(startedOffer, SpecialOfferOpenReason.MetaIconClick);
    }
}
