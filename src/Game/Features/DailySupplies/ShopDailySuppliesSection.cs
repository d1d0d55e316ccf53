/*
 * When the shop opens, marks the shown items in the player's collection, lets the base class open
 * the section and then starts or closes the free-supply tutorial. The slot views supply both the
 * items and the card at which the tutorial points.
 */
namespace RibbonRoom;

/// <summary>The shop section of the daily supplies. It also starts the tutorial for the free item.</summary>
public sealed class ShopDailySuppliesSection : ShopShelfSection
{
    private const int PlayerLevelForFreeSupplyTutorial = 3;

    private ShelfSlotView? FreeSupplySlotCard => SlotViews.Find(card => card.Slot.PriceType == ShelfSlotPriceType.Free);

    public override void OnShopOpened()
    {
        var collection = ItemCollectionHandler.Current;
        // Item is null for boosters and currency, and OfType drops those.
        var items = SlotViews.Select(card => ((DailySupplySlot)card.Slot).Item).OfType<ItemInfo>();
        foreach (var item in items)
        {
            var isAlwaysDiscovered = item.SetID == ItemSetIDs.DailyEnergyBox;
            if (isAlwaysDiscovered)
                collection?.TryMarkDiscovered(item);
            else
                collection?.TryMarkSeenButNotObtained(item);
        }

        base.OnShopOpened();
        StartOrSkipFreeSupplyTutorial();
    }

    private void StartOrSkipFreeSupplyTutorial()
    {
        // Only this exact level counts, so a player who opens the shop at level 4 is neither shown
        // the step nor has it completed here.
        if (CurrentGame.PlayerLevel != PlayerLevelForFreeSupplyTutorial)
            return;
        var isFreeItemInStock = FreeSupplySlotCard?.Slot.IsInStock() == true;
        if (!isFreeItemInStock)
        {
            // With nothing free to take, both steps are closed, so that neither stays pending.
            Tutorials.MarkStepCompleted(TutorialStepId.ShopButton);
            Tutorials.MarkStepCompleted(TutorialStepId.FreeSupply);
        }
        else if (Tutorials.IsStepPending(TutorialStepId.FreeSupply))
            Tutorials.RequestStep(TutorialStepId.FreeSupply, FreeSupplySlotCard!.Node);
    }
}
