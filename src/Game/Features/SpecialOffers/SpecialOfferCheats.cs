using System.Globalization;

namespace RibbonRoom;

/// <summary>Offers out of turn.</summary>
internal static class SpecialOfferCheats
{
    [Cheat("Opens an offer that is not due. Unless the calendar agrees, it ends after a minute")]
    public static void ShowOffer(string offer = "double_treat")
    {
        ShopCheats.RequireStore();
        (SpecialOfferHandler.Current ?? throw new CheatRefusedException("The offers do not run")).Begin(offer);
    }

    private static void Begin(this SpecialOfferHandler offers, string id)
    {
        if (SpecialOfferHandler.FindConfig(id) is not { OfferSchedule.ActiveDates: [var window, ..] } offer)
            throw new CheatRefusedException($"There is no offer called '{id}'");
        long now = SpecialOfferConfig.GetCorrectCurrentTime(offer.UseFeatureTime);
        (window.TimeStart, window.TimeEnd) = (
            now.ToString(CultureInfo.InvariantCulture),
            (now + 3 * DateUtils.OneDayInMilliSeconds).ToString(CultureInfo.InvariantCulture)
        );
        offers.Restart(offer);
        if (offers.FindByID(id) is not { } begun)
            throw new CheatRefusedException("The player's level is too low, or the offer's event does not run");
        SpecialOfferPopup.Open(begun, SpecialOfferTrigger.MetaIconClick);
    }
}
