using System.Globalization;

namespace RibbonRoom;

/// <summary>Adapts the config of the special offers to the feature calendar.</summary>
public static class SpecialOfferCalendarApplier
{
    private const string DateNightFeatureId = "2";
    private const string MiniBoardFeatureId = "10";

    /// <summary>Sets the times of the offer that the calendar has planned, and switches off all others that have a schedule.</summary>
    public static void ScheduleOfferFromFeatureCalendar(
        SpecialOffersConfig? offers,
        FeatureCalendarConfig? calendar,
        PopupOffersEntity? savedOffers
    )
    {
        if (offers?.SpecialOffers == null)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (FeatureCalendar.FindScheduledOfferAndIncreaseShownCount(calendar, now, savedOffers) is not { } planned)
            return;
        foreach (var offer in offers.SpecialOffers)
        {
            if (offer.OfferID == planned.OfferID)
                TrySetOfferDates(offer, planned.StartMs, planned.EndMs);
            else
                DisableOffer(offer);
        }
    }

    /// <summary>Removes the offers of event variants that the player doesn't get.</summary>
    public static void AdjustOffersToPlayersEventVariants(SpecialOffersConfig? offers, FeatureCalendarConfig? calendar)
    {
        if (offers?.FeatureOffers is not { } list || calendar?.WeeklyRotation == null)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        ChooseDateNightOffersForPlayer(list, FeatureCalendar.FindScheduledRecurringEvent(calendar, FeatureIDs.DateNight, now));
        RemoveOffersOfOtherMiniBoardVariant(list);
    }

    private static void RemoveOffersOfOtherMiniBoardVariant(List<SpecialOfferConfig> offers)
    {
        var otherVariantLabel = GetEventVariantForPlayer(CustomUserAttributeNames.MiniBoardVariant) switch
        {
            1 => "game",
            2 => "bird",
            _ => null,
        };
        if (otherVariantLabel == null)
            return;
        offers.RemoveAll(offer => offer.FeatureID == MiniBoardFeatureId && offer.ContentLabel?.Contains(otherVariantLabel) == true);
    }

    // If the planned event run has no cards, removes all Date Night offers. Otherwise, players whose variant of the event has cards keep
    // the offers with their own schedule, and other players keep those that follow the event's times.
    private static void ChooseDateNightOffersForPlayer(List<SpecialOfferConfig> offers, ScheduledRecurringEvent? eventRun)
    {
        var eventLabel = eventRun?.ContentLabel;
        var isEventWithoutCards = !string.IsNullOrEmpty(eventLabel) && !eventLabel.Contains("_cc");
        if (isEventWithoutCards)
        {
            offers.RemoveAll(offer => offer.FeatureID == DateNightFeatureId);
            return;
        }

        var doesPlayerGetCards = GetEventVariantForPlayer(CustomUserAttributeNames.DateNightVariant) is 2 or 3;
        offers.RemoveAll(IsForOtherVariant);
        if (!doesPlayerGetCards)
            return;
        foreach (var offer in offers.Where(offer => offer.FeatureID == DateNightFeatureId))
        {
            offer.Active = true;
            if (eventRun is { } run)
                TrySetOfferDates(offer, run.StartMs, run.EndMs);
        }

        bool IsForOtherVariant(SpecialOfferConfig offer)
        {
            var hasOwnSchedule = !offer.UseFeatureTime;
            var needsOwnSchedule = doesPlayerGetCards;
            return offer.FeatureID == DateNightFeatureId && hasOwnSchedule != needsOwnSchedule;
        }
    }

    private static void DisableOffer(SpecialOfferConfig offer)
    {
        var hasSchedule = TrySetOfferDates(offer, startMs: 0, endMs: 0);
        if (hasSchedule)
            offer.UseFeatureTime = false;
    }

    private static bool TrySetOfferDates(SpecialOfferConfig offer, long startMs, long endMs)
    {
        var window = offer.OfferSchedule?.ActiveDates?.FirstOrDefault();
        if (window == null)
            return false;
        window.TimeStart = startMs.ToString(CultureInfo.InvariantCulture);
        window.TimeEnd = endMs.ToString(CultureInfo.InvariantCulture);
        window.UseWeeklySchedule = false;
        return true;
    }

    private static int GetEventVariantForPlayer(string variantAttributeName) =>
        (int?)UserAttributes.GetAttribute(variantAttributeName) ?? 0;
}
