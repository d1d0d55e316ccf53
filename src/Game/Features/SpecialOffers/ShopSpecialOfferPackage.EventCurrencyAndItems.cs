namespace RibbonRoom;

// Grants the event currency in a bought package, and reports its event items.
public sealed partial class ShopSpecialOfferPackage
{
    /// <summary>Grants the bought currency of an event. Contents for an event that is not running are saved until it runs again.</summary>
    public static void GrantEventCurrencyAndSaveContentsForNextEventRun(PackageContents contents, string reason)
    {
        if (contents.ContentsForNextEventRun is { } postponedContents)
            CurrentGame.Player!.GetPopupOffersEntity().WaitingForEvents.Add(new() { Contents = postponedContents, Trigger = reason });
        GrantEventCurrencyOrNotifyOfEventItems(contents, reason);
    }

    /// <summary>
    /// If the offer's event is active, grants the bought event currency, or reports the bought event items, which were already granted.
    /// </summary>
    internal static void GrantEventCurrencyOrNotifyOfEventItems(PackageContents contents, string reason)
    {
        if (contents.FindRecurringEvent() is not { IsActive: true } recurringEvent)
            return;
        if (contents.EventCurrency > 0 && recurringEvent is IEventWithOwnCurrency currency)
        {
            EventBus<RecurringEvent.EventItemsBought>.Raise(
                new(recurringEvent.ID, contents.EventCurrency, currency.GetEventCurrencySprite())
            );
            currency.AddEventCurrency(contents.EventCurrency, reason);
        }
        else if (recurringEvent is IFeatureSavingPurchasedItems itemHandler)
            NotifyOfGrantedEventItems(contents, recurringEvent.ID, itemHandler);
    }

    private static void NotifyOfGrantedEventItems(PackageContents contents, int eventID, IFeatureSavingPurchasedItems itemHandler)
    {
        var eventItem = contents.Items.FirstOrDefault(item => itemHandler.IsItemSetOfFeature(item.SetID));
        if (eventItem == null)
            return;
        var itemData = CurrentGame.MainBoardData.GetItemInCurrentChainVersion(eventItem.SetID, eventItem.LevelID, skipWarning: true);
        EventBus<RecurringEvent.EventItemsBought>.Raise(new(eventID, eventItem.Amount, itemData?.Image));
    }
}
