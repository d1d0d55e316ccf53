/*
 * When the shop opens, enters the items on the cards in the item album, runs the base opening and
 * then decides on the free-supply lesson. That lesson is considered only at player level 3: it
 * starts on the free card if it is pending and the card has stock.
 */
namespace RibbonRoom;

/// <summary>The shop's shelf of daily supplies, at which players learn to take what is free.</summary>
public sealed class ShopDailySuppliesController : ShelfSection
{
    private const int LessonLevel = 3;

    private ShelfCard? FreeCard => Cards.Find(card => card.Slot.SlotType == SupplyPriceType.Free);

    public override void OnShopOpened()
    {
        var album = ItemCollectionHandler.Current;
        foreach (var item in Cards.Select(card => ((DailySupplySlot)card.Slot).Item).OfType<ItemInfo>())
        {
            if (item.SetID == ItemSetIDs.DailyEnergyBox)
                album?.TryAddToDiscoveredItemList(item);
            else
                album?.TryAddToSeenElseWhereItemList(item);
        }

        base.OnShopOpened();
        CheckTutorialStep152();
    }

    private void CheckTutorialStep152()
    {
        if (CurrentGame.PlayerLevel != LessonLevel)
            return;
        // Comparing with true makes a missing free card count like a sold-out one.
        if (FreeCard?.Slot.HasCount() != true)
        {
            Lessons.Skip(TutorialIndex.ShopButton);
            Lessons.Skip(TutorialIndex.FreeSupply);
        }
        else if (Lessons.IsPending(TutorialIndex.FreeSupply))
            Lessons.Start(TutorialIndex.FreeSupply, FreeCard.Node);
    }
}
