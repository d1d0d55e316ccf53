namespace RibbonRoom;

// Special offers that sell the currency of a recurring event, for example when the player has none left.
public sealed partial class SpecialOfferHandler : IRecurringEventOfferHandler
{
    public bool HasOfferForEvent(RecurringEventHandlerBase recurringEvent) =>
        FindOfferForEvent(recurringEvent) is { Config.ShowButtonOnFeature: true };

    public void OpenEventOfferIfDue(RecurringEventHandlerBase recurringEvent, EventOfferOpenReason reason)
    {
        if (!recurringEvent.IsTutorialCompleted || FindOfferForEvent(recurringEvent) is not { } offer)
            return;
        switch (reason)
        {
            case EventOfferOpenReason.MainPopupClose when HasReachedEventStepThatOpensOffer(offer, recurringEvent):
                QueueOfferPopup(offer.Config, PopupPriority.Offer, SpecialOfferOpenReason.PopupDismiss);
                break;
            case EventOfferOpenReason.EventCurrencyButton when offer.Config.ShowButtonOnFeature:
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.PopupIconClick);
                break;
            // The player may already have opened the offer while the last unit of currency was being spent.
            case EventOfferOpenReason.NoCurrencyTriggerAuto
                when offer.Config.NoCurrencyTriggerAuto && !PopupManager.IsPopupActive<SpecialOfferPopup>():
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.OutOfCurrencyAuto);
                break;
            case EventOfferOpenReason.NoCurrencyTriggerTap when offer.Config.NoCurrencyTriggerTap:
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.OutOfCurrencyTap);
                break;
        }
    }

    /// <summary>True if the player has reached an event step at which the offer must open for the first time.</summary>
    private static bool HasReachedEventStepThatOpensOffer(SpecialOffer offer, RecurringEventHandlerBase recurringEvent)
    {
        var latestOfferStep = offer.Config.StepTrigger.TakeWhile(step => step <= recurringEvent.Progress.CurrentStepNumber).LastOrDefault();
        return latestOfferStep > 0 && !recurringEvent.CurrentRun.SavedEvent.WasOfferShownAtStep(latestOfferStep);
    }

    /// <summary>Returns the event's offer, preferably one that also opens automatically.</summary>
    private SpecialOffer? FindOfferForEvent(RecurringEventHandlerBase recurringEvent)
    {
        var offers = GetActiveOffers().FindAll(offer => offer.Config.FindEventHandler() == recurringEvent);
        return offers.Count == 0 ? null : offers.MaxBy(offer => offer.Config.IsSpecial);
    }
}
