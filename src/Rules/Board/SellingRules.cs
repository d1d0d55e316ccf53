/*
 * Decides whether a board item may be sold, through ordered checks in which the first match wins.
 * IsSellable handles the general cases, then passes spawners and remaining items to private
 * methods that judge them by their set and level. Gift sets take a separate path that searches the
 * board and inventory for a complete box.
 */
namespace RibbonRoom;

/// <summary>Decides which items the player can sell.</summary>
/// <param name="isUndiscovered">Returns true if the player has never had this item.</param>
public sealed class SellingRules(IShownBoard board, ISavedBoard savedBoard, IRunningFeatures features, Func<ItemInfo, bool> isUndiscovered)
{
    public bool IsSellable(BoardItemData data, ItemEntity item, int sellPrice)
    {
        if (data is NonSpawnableBoardItem)
            return true;
        var isSellingUnlocked = board.IsEventBoard || board.PlayerSave.User.Level >= 2;
        if (!isSellingUnlocked || item.IsInJellyOrBubbleOrBox() || data is PlaceholderBoardItem)
            return false;
        if (features.FindItemSetOfFeatureWithoutConfig(item.SetID) != null)
            return false;
        // Hampers are accepted before the price check, so one with a sell price of 0 can still be
        // sold.
        if (data is PerishableSpawnerBoardItem && ItemSetIDs.IsHamper(data.SetID))
            return true;
        if (sellPrice <= 0)
            return false;
        // Arm order matters: a daily challenge item is refused before the chest arm, even if it is
        // an OldChest.
        return data switch
        {
            MachineBoardItem or ChargeableBoardItem => false,
            _ when data.BelongsToDailyChallenge() => false,
            ChestBoardItem => data.SetID == ItemSetIDs.OldChest,
            _ when data.IsRechargingOrPerishableSpawner() => CanSellSpawner(item),
            _ => CanSellNonSpawner(data, item),
        };
    }

    private bool CanSellNonSpawner(BoardItemData data, ItemEntity item)
    {
        var itemSet = board.BoardData.GetItemSet(item.SetID)!;
        if (ItemChainManager.GetSetIdInFirstChainVersion(itemSet.SetID) == ItemSetIDs.Gifts)
            return CanSellGiftBoxPart(data, itemSet);
        // Items of a set that contains a spawner follow the spawner rule with their own level, so
        // an event board refuses them.
        var containsSpawner = itemSet.Items.Exists(other => other.IsRechargingOrPerishableSpawner());
        return !containsSpawner || CanSellSpawner(item);
    }

    private bool CanSellSpawner(ItemEntity item) =>
        !board.IsEventBoard && new SpawnersToKeep(CurrentGame.ItemChains).CanSellSpawner(item.SetID, item.Level);

    /// <summary>Returns true if the player has ever had a complete gift box. Until then, its parts cannot be sold.</summary>
    private bool CanSellGiftBoxPart(BoardItemData data, BoardItemSetData itemSet)
    {
        if (board.IsEventBoard && data is PlainBoardItem)
            return true;
        // With a RemoveLevel of 5, a level 4 spawner is not complete, but a level 5 one is.
        var completeGiftBoxes = itemSet.Items.FindAll(item => item.IsRechargingOrPerishableSpawner() && item.Level >= itemSet.RemoveLevel);
        // Returning here also keeps the index [0] below valid.
        if (completeGiftBoxes.Count == 0)
            return true;
        var hasGiftBoxNow =
            completeGiftBoxes.Exists(giftBox => savedBoard.GetAccessibleBoardItemCount(giftBox.Level, itemSet.SetID) > 0)
            || savedBoard.Inventory.InventoryItems.Exists(stored => IsSpawnerOfSet(stored, itemSet.SetID));
        var hadGiftBoxBefore = !board.IsEventBoard && !isUndiscovered(completeGiftBoxes[0].ToItemInfo());
        return hasGiftBoxNow || hadGiftBoxBefore;
    }

    /// <summary>
    /// An item without board data counts as no spawner, because null == true is false.
    /// </summary>
    private bool IsSpawnerOfSet(ItemEntity item, int itemSetId) =>
        item.SetID == itemSetId && board.BoardData.GetItemData(item.SetID, item.Level)?.IsRechargingOrPerishableSpawner() == true;
}
