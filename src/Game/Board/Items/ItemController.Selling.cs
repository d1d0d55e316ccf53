namespace RibbonRoom;

public partial class ItemController
{
    public AnimationPreset SoldItemDisappearAnimation = null!;

    public bool IsSellable()
    {
        if (Data is NonSpawnableBoardItem)
            return true;
        var isSellingUnlocked = Board.IsEventBoard || User.Level >= 2;
        if (!isSellingUnlocked || Entity.IsInJellyOrBubbleOrBox() || Data is PlaceholderBoardItem)
            return false;
        if (ItemsOfFeaturesWithoutConfig.FindItemSet(Entity.SetID) != null)
            return false;
        if (Data is PerishableSpawnerBoardItem && ItemSetIDs.IsHamper(Data.SetID))
            return true;
        if (ItemRuntimeData.SellPrice <= 0)
            return false;
        return Data switch
        {
            MachineBoardItem or ChargeableBoardItem => false,
            _ when Data.BelongsToDailyChallenge() => false,
            ChestBoardItem => Data.SetID == ItemSetIDs.OldChest,
            _ when Data.IsRechargingOrPerishableSpawner() => CanSellSpawner(),
            _ => CanSellNonSpawner(),
        };
    }

    private bool CanSellNonSpawner()
    {
        var itemSet = Board.BoardData.GetItemSet(Entity.SetID)!;
        if (ItemChainManager.GetSetIdInFirstChainVersion(itemSet.SetID) == ItemSetIDs.Gifts)
            return CanSellGiftBoxParts(itemSet);
        var containsSpawner = itemSet.Items.Exists(item => item.IsRechargingOrPerishableSpawner());
        return !containsSpawner || CanSellSpawner();
    }

    public void Sell()
    {
        if (Board.Tutorial.IsStepActive(TutorialStepId.StoreItem))
        {
            Board.Mover.ReturnItemToCell(this);
            return;
        }
        FinishItemAnimations();
        GetCell().Deselect();
        EventBus<BoardEvents.ItemSaleStarted>.Raise(new(this));
    }

    private bool CanSellSpawner() =>
        !Board.IsEventBoard && Board.Session.Features.ItemChainManager.CanSellSpawner(Entity.SetID, Entity.Level);

    /// <summary>Returns true if the player has ever had a complete gift box. Until then, its parts cannot be sold.</summary>
    private bool CanSellGiftBoxParts(BoardItemSetData itemSet)
    {
        if (Board.IsEventBoard && Data is PlainBoardItem)
            return true;
        var completeGiftBoxes = itemSet.Items.FindAll(item => item.IsRechargingOrPerishableSpawner() && item.Level >= itemSet.RemoveLevel);
        if (completeGiftBoxes.Count == 0)
            return true;
        var hasGiftBoxNow =
            completeGiftBoxes.Exists(giftBox => CountItemsOnBoard(giftBox.Level, itemSet.SetID) > 0)
            || Board.Session.GetInventoryEntity().InventoryItems.Exists(IsSpawnerOfSameSet);
        var isGiftBoxUndiscovered = Board.Session.ItemCollection?.IsUndiscovered(completeGiftBoxes[0].ToItemInfo()) == true;
        var hadGiftBoxBefore = !Board.IsEventBoard && !isGiftBoxUndiscovered;
        return hasGiftBoxNow || hadGiftBoxBefore;
    }

    private bool IsSpawnerOfSameSet(ItemEntity item) =>
        item.SetID == Entity.SetID && Board.FindItemData(item.SetID, item.Level)?.IsRechargingOrPerishableSpawner() == true;

    private int CountItemsOnBoard(int itemLevel, int itemSetId) => Board.SavedBoard.GetAccessibleBoardItemCount(itemLevel, itemSetId);
}
