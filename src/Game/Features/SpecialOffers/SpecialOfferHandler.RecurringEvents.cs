namespace RibbonRoom;

// What a running event sells: more of its currency, at the moments that the offer names.
public sealed partial class SpecialOfferHandler : IRecurringEventOfferHandler
{
    public bool HasOffer(RecurringEventHandlerBase recurringEvent) =>
        FindOfferForEvent(recurringEvent) is { Config.ShowButtonOnFeature: true };

    public void OpenOfferIfDue(RecurringEventHandlerBase recurringEvent, SpecialOfferOccasion occasion)
    {
        if (!recurringEvent.IsTutorialCompleted || FindOfferForEvent(recurringEvent) is not { } offer)
            return;
        switch (occasion)
        {
            case SpecialOfferOccasion.MainPopupClose when IsDueAtCurrentStep(offer, recurringEvent):
                OpenPopupLater(offer.Config, SpecialOfferOpenReason.PopupDismiss);
                break;
            case SpecialOfferOccasion.EventCurrencyButton when offer.Config.ShowButtonOnFeature:
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.PopupIconClick);
                break;
            // She may have called it up while her last hammer still fell.
            case SpecialOfferOccasion.NoCurrencyTriggerAuto
                when offer.Config.NoCurrencyTriggerAuto && !PopupManager.IsPopupActive<SpecialOfferPopup>():
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.OutOfCurrencyAuto);
                break;
            case SpecialOfferOccasion.NoCurrencyTriggerTap when offer.Config.NoCurrencyTriggerTap:
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.OutOfCurrencyTap);
                break;
        }
    }

    /// <summary>The last of the offer's steps that the player has reached, unless she saw the offer there.</summary>
    private static bool IsDueAtCurrentStep(SpecialOffer offer, RecurringEventHandlerBase recurringEvent)
    {
        var latestOfferStep = offer.Config.StepTrigger.TakeWhile(step => step <= recurringEvent.Step).LastOrDefault();
        return latestOfferStep > 0 && !recurringEvent.RecurringEventEntity.IsOfferShownAtStep(latestOfferStep);
    }

    /// <summary>One that also comes by itself goes first.</summary>
    private SpecialOffer? FindOfferForEvent(RecurringEventHandlerBase recurringEvent)
    {
        var offers = GetActiveOffers().FindAll(offer => offer.Config.FindEvent() == recurringEvent);
        return offers.Count == 0 ? null : offers.MaxBy(offer => offer.Config.IsSpecial);
    }
}
