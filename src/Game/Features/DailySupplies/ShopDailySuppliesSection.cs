namespace RibbonRoom;

/// <summary>The shop section of the daily supplies. It also starts the tutorial for the free item.</summary>
public sealed class ShopDailySuppliesSection : ShelfSection
{
    private const int MinPlayerLevelForTutorial = 3;

    private ShelfSlotView? FreeSupplyCard => SlotCards.Find(card => card.Slot.PriceType == ShelfSlotPriceType.Free);

    public override void OnShopOpened()
    {
        var collection = ItemCollectionHandler.Current;
        var items = SlotCards.Select(card => ((DailySupplySlot)card.Slot).Item).OfType<ItemInfo>();
        foreach (var item in items)
        {
            if (item.SetID == ItemSetIDs.DailyEnergyBox)
                collection?.TryMarkDiscovered(item);
            else
                collection?.TryMarkSeen(item);
        }

        base.OnShopOpened();
        StartOrSkipFreeSupplyTutorial();
    }

    private void StartOrSkipFreeSupplyTutorial()
    {
        if (CurrentGame.PlayerLevel != MinPlayerLevelForTutorial)
            return;
        var isFreeItemInStock = FreeSupplyCard?.Slot.IsInStock() == true;
        if (!isFreeItemInStock)
        {
            Tutorials.MarkStepCompleted(TutorialStepId.ShopButton);
            Tutorials.MarkStepCompleted(TutorialStepId.FreeSupply);
        }
        else if (Tutorials.IsStepPending(TutorialStepId.FreeSupply))
            Tutorials.RequestStep(TutorialStepId.FreeSupply, FreeSupplyCard!.Node);
    }
}
