namespace RibbonRoom;

// What a running event sells: more of its currency, at the moments that the offer names.
public sealed partial class SpecialOfferHandler : IRecurringEventOfferHandler
{
    public bool HasOffer(RecurringEventHandlerBase recurringEvent) => FindFor(recurringEvent) is { Config.ShowButtonOnFeature: true };

    public void Offer(RecurringEventHandlerBase recurringEvent, SpecialOfferTriggerType trigger)
    {
        if (!recurringEvent.IsTutorialCompleted || FindFor(recurringEvent) is not { } offer)
            return;
        switch (trigger)
        {
            case SpecialOfferTriggerType.MainPopupClose when IsValidForStep(offer, recurringEvent):
                OpenLater(offer.Config, SpecialOfferTrigger.PopupDismiss);
                break;
            case SpecialOfferTriggerType.EventCurrencyButton when offer.Config.ShowButtonOnFeature:
                SpecialOfferPopup.Open(offer, SpecialOfferTrigger.PopupIconClick);
                break;
            // She may have called it up while her last hammer still fell.
            case SpecialOfferTriggerType.NoCurrencyTriggerAuto
                when offer.Config.NoCurrencyTriggerAuto && !PopupManager.IsPopupActive<SpecialOfferPopup>():
                SpecialOfferPopup.Open(offer, SpecialOfferTrigger.OutOfCurrencyAuto);
                break;
            case SpecialOfferTriggerType.NoCurrencyTriggerTap when offer.Config.NoCurrencyTriggerTap:
                SpecialOfferPopup.Open(offer, SpecialOfferTrigger.OutOfCurrencyTap);
                break;
        }
    }

    /// <summary>The last of the offer's steps that the player has reached, unless she saw the offer there.</summary>
    private static bool IsValidForStep(SpecialOffer offer, RecurringEventHandlerBase recurringEvent) =>
        offer.Config.StepTrigger.TakeWhile(step => step <= recurringEvent.Step).LastOrDefault() is > 0 and var due
        && !recurringEvent.RecurringEventEntity.IsOfferShownAtStep(due);

    /// <summary>One that also comes by itself goes first.</summary>
    private SpecialOffer? FindFor(RecurringEventHandlerBase recurringEvent)
    {
        var offers = GetActiveOffers().FindAll(offer => offer.Config.FindEvent() == recurringEvent);
        return offers.Count == 0 ? null : offers.MaxBy(offer => offer.Config.IsSpecial);
    }
}
