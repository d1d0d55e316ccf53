namespace RibbonRoom;

public partial class ItemController
{
    public AnimationLoop SellDisappearLoop = null!;

    public bool IsSellable()
    {
        if (Data is BoardItemNonSpawnable)
            return true;
        if ((!Board.IsEventBoard && User.Level < 2) || Entity.IsInJellyBubbleOrBox() || Data is BoardItemPlaceholder)
            return false;
        if (UnavailableFeatureItems.FindItemSet(Entity.SetID) != null)
            return false;
        if (Data is BoardItemPerishableSpawner && ItemSetIDs.IsHamper(Data.SetID))
            return true;
        if (ItemRuntimeData.SellPrice <= 0)
            return false;
        if (Data is BoardItemProgressive or BoardItemChargeable || Data.BelongsToDailyChallenge())
            return false;
        if (Data is BoardItemChestSpawner)
            return Data.SetID == ItemSetIDs.OldChest;
        if (Data.IsNormalAutoOrPerishableSpawner())
            return CanSellSpawner();

        var itemSet = Board.BoardData.GetExactItemSet(Entity.SetID)!;
        if (ItemChainManager.GetDefaultSetIDFromArchivedID(itemSet.SetID) == ItemSetIDs.Gifts)
            return CanSellGiftParts(itemSet);
        var containsSpawner = itemSet.Items.Exists(item => item.IsNormalAutoOrPerishableSpawner());
        return !containsSpawner || CanSellSpawner();
    }

    public void Sell()
    {
        if (Board.IsTutorialStepActive(TutorialStepId.StoreItem))
        {
            Board.ReturnItemToCell(this);
            return;
        }
        FinishMotions();
        GetCell().Deselect();
        EventBus<BoardEvents.SellItem>.Raise(new(this));
    }

    private bool CanSellSpawner() => !Board.IsEventBoard && Board.Features.ItemChainManager.IsSpawnerSellable(Entity.SetID, Entity.Level);

    /// <summary>
    /// Returns true if the player owns a complete gift box or has discovered one before. Until then, the parts of the gift box cannot be
    /// sold.
    /// </summary>
    private bool CanSellGiftParts(BoardItemSetData itemSet)
    {
        if (Board.IsEventBoard && Data is BoardItemPlain)
            return true;
        var giftBoxes = itemSet.Items.FindAll(item => item.IsNormalAutoOrPerishableSpawner() && item.Level >= itemSet.RemoveLevel);
        if (giftBoxes.Count == 0)
            return true;
        var isGiftBoxOnBoard = giftBoxes.Exists(giftBox => CountItemsOnBoard(giftBox.Level, itemSet.SetID) > 0);
        if (isGiftBoxOnBoard || Board.GetInventoryEntity().InventoryItems.Exists(IsSpawnerOfSameSet))
            return true;
        if (Board.IsEventBoard)
            return false;
        var isGiftBoxUndiscovered = Board.ItemCollection?.IsUndiscovered(giftBoxes[0].ToItemInfo()) == true;
        return !isGiftBoxUndiscovered;
    }

    private bool IsSpawnerOfSameSet(ItemEntity item) =>
        item.SetID == Entity.SetID && Board.FindItemData(item.SetID, item.Level)?.IsNormalAutoOrPerishableSpawner() == true;

    private int CountItemsOnBoard(int level, int setID) =>
        Board.EventEntity?.GetActiveBoardItemCount(level, setID) ?? Board.BoardEntity.GetActiveBoardItemCount(level, setID);
}
