namespace RibbonRoom;

// Selects the offers that belong to the player's variants of the events.
public sealed partial class SpecialOfferSchedule
{
    private const string DateNightFeatureId = "2";
    private const string MiniBoardFeatureId = "10";

    /// <summary>Removes the offers of event variants that the player doesn't get.</summary>
    public void AdjustOffersToPlayersEventVariants(FeatureCalendarConfig calendar)
    {
        if (Offers.FeatureOffers == null || calendar.WeeklyRotation == null)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        ChooseDateNightOffersForPlayer(FeatureCalendar.FindScheduledRecurringEvent(calendar, FeatureIDs.DateNight, now));
        RemoveOffersOfOtherMiniBoardVariant();
    }

    private void RemoveOffersOfOtherMiniBoardVariant()
    {
        var otherVariantLabel = GetEventVariantForPlayer(CustomUserAttributeNames.MiniBoardVariant) switch
        {
            1 => "game",
            2 => "bird",
            _ => null,
        };
        if (otherVariantLabel == null)
            return;
        Offers.FeatureOffers.RemoveAll(offer =>
            offer.FeatureID == MiniBoardFeatureId && offer.ContentLabel?.Contains(otherVariantLabel) == true
        );
    }

    // If the planned event run has no cards, removes all Date Night offers. Otherwise, players whose variant of the event has cards keep
    // the offers with their own schedule, and other players keep those that follow the event's times.
    private void ChooseDateNightOffersForPlayer(ScheduledRecurringEvent? eventRun)
    {
        var eventLabel = eventRun?.ContentLabel;
        var isEventWithoutCards = !string.IsNullOrEmpty(eventLabel) && !eventLabel.Contains("_cc");
        if (isEventWithoutCards)
        {
            Offers.FeatureOffers.RemoveAll(offer => offer.FeatureID == DateNightFeatureId);
            return;
        }

        var doesPlayerGetCards = GetEventVariantForPlayer(CustomUserAttributeNames.DateNightVariant) is 2 or 3;
        Offers.FeatureOffers.RemoveAll(IsForOtherVariant);
        if (!doesPlayerGetCards)
            return;
        foreach (var offer in Offers.FeatureOffers.Where(offer => offer.FeatureID == DateNightFeatureId))
        {
            offer.Active = true;
            if (eventRun is { } run)
                PlanOffer(offer, run.StartMs, run.EndMs);
        }

        bool IsForOtherVariant(SpecialOfferConfig offer)
        {
            var hasOwnSchedule = !offer.UseFeatureTime;
            var needsOwnSchedule = doesPlayerGetCards;
            return offer.FeatureID == DateNightFeatureId && hasOwnSchedule != needsOwnSchedule;
        }
    }

    private static int GetEventVariantForPlayer(string variantAttributeName) =>
        (int?)UserAttributes.Current.GetAttribute(variantAttributeName) ?? 0;
}
