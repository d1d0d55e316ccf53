namespace RibbonRoom;

// When the event's board closes, the player keeps all currencies that are left there.
public partial class EventEntity
{
    public bool HasRemainingRewards() => FindRemainingRewards().Any();

    /// <summary>Ends the event run, and grants once all rewards that are still open or left on the board.</summary>
    public GrantedRewards ClaimRemainingRewards()
    {
        ClaimPendingLevelChest(null);
        IsEventFinished = true;
        return RemoveRemainingRewards().GrantReward($"{BoardWeekHandler.GetEventTag(Index)}_unclaimedrewards");
    }

    /// <summary>
    /// Removes currency items from the board, the inventory and the won items, and returns what a tap on them would have granted. Items
    /// that were never freed are not included.
    /// </summary>
    public List<RewardEntry> RemoveRemainingRewards()
    {
        var remainingRewards = FindRemainingRewards().MergeEqualEntries();
        foreach (var position in Positions)
        {
            if (FindCurrencyReward(position.GetActiveItem().ToItemInfo()) != null)
                position.Item = null;
        }
        Inventory.InventoryItems.RemoveAll(item => FindCurrencyReward(item.ToItemInfo()) != null);
        ActiveRewards.RemoveAll(won => FindCurrencyReward(won.ToItemInfo()) != null);
        return remainingRewards;
    }

    private IEnumerable<RewardEntry> FindRemainingRewards()
    {
        var boardItems = Positions.Select(position => position.GetActiveItem().ToItemInfo());
        var inventoryItems = Inventory.InventoryItems.Select(item => item.ToItemInfo());
        var wonItems = ActiveRewards.Select(won => won.ToItemInfo());
        return boardItems.Concat(inventoryItems).Concat(wonItems).Select(FindCurrencyReward).OfType<RewardEntry>();
    }

    /// <summary>Returns null for the event's own energy, which the main board does not have. It is worthless outside the event.</summary>
    private static RewardEntry? FindCurrencyReward(ItemInfo itemInfo) =>
        CurrentGame.MainBoardData.GetExactItemData(itemInfo, skipWarning: true) is BoardItemCollectable currencyItem
            ? RewardEntry.CreateCurrency(itemInfo.SetID, currencyItem.GetRewardAmount())
            : null;
}
