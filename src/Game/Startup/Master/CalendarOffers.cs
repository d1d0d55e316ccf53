using System.Globalization;

namespace RibbonRoom;

/// <summary>Rewrites the offers' configuration so that it says what the feature calendar has planned for this player.</summary>
public static class CalendarOffers
{
    private const string DateNightOffers = "2";
    private const string MiniBoardOffers = "10";

    /// <summary>The calendar's offer gets its days, and every other scheduled offer is switched off.</summary>
    public static void PlaceSpecialOffer(SpecialOffersConfig? offers, FeatureCalendarConfig? calendar, PopupOffersEntity? record)
    {
        if (offers?.SpecialOffers == null)
            return;
        if (FeatureCalendarResolver.ResolveOffer(calendar, DateUtils.CurrentMillisecond(), record) is not { } planned)
            return;
        foreach (var offer in offers.SpecialOffers)
        {
            if (offer.OfferID == planned.OfferID)
                TrySchedule(offer, planned.StartTime, planned.EndTime);
            else if (TrySchedule(offer, 0, 0))
                offer.UseFeatureTime = false;
        }
    }

    /// <summary>Keeps of the events' offers those that fit the variants which the player gets.</summary>
    public static void FitFeatureOffers(SpecialOffersConfig? offers, FeatureCalendarConfig? calendar)
    {
        if (offers?.FeatureOffers is not { } list || calendar?.WeeklyRotation == null)
            return;
        var now = DateUtils.CurrentMillisecond();
        FitDateNight(list, FeatureCalendarResolver.ResolveRecurringEvent(calendar, FeatureIDs.DateNight, now));

        var otherLook = Variant(CustomAttributes.MiniBoardVariant) switch
        {
            1 => "game",
            2 => "bird",
            _ => null,
        };
        if (otherLook == null)
            return;
        list.RemoveAll(offer => offer.FeatureID == MiniBoardOffers && offer.ContentLabel?.Contains(otherLook) == true);
    }

    // With the card collection the offers run on a schedule of their own; without it, on the event's clock.
    private static void FitDateNight(List<SpecialOfferConfig> list, ResolvedEvent? turn)
    {
        if (turn is { ContentLabel: { Length: > 0 } label } && !label.Contains("_cc"))
        {
            list.RemoveAll(offer => offer.FeatureID == DateNightOffers);
            return;
        }

        var withCards = Variant(CustomAttributes.DateNightVariant) is 2 or 3;
        list.RemoveAll(offer => offer.FeatureID == DateNightOffers && offer.UseFeatureTime == withCards);
        foreach (var offer in list.Where(offer => withCards && offer.FeatureID == DateNightOffers))
        {
            offer.Active = true;
            if (turn is { } days)
                TrySchedule(offer, days.StartTime, days.EndTime);
        }
    }

    private static bool TrySchedule(SpecialOfferConfig offer, long start, long end)
    {
        if (offer.OfferSchedule?.ActiveDates is not [var window, ..])
            return false;
        (window.TimeStart, window.TimeEnd) = (start.ToString(CultureInfo.InvariantCulture), end.ToString(CultureInfo.InvariantCulture));
        window.UseWeeklySchedule = false;
        return true;
    }

    private static int Variant(string attribute) => (int?)UserAttributes.GetAttribute(attribute) ?? 0;
}
