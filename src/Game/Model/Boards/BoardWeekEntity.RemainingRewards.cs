namespace RibbonRoom;

// When the event's board closes, the player keeps all currencies that are left there.
public partial class BoardWeekEntity
{
    public bool HasRemainingRewards() => FindRemainingRewards().Any();

    /// <summary>Ends the event run, and grants once all rewards that are still open or left on the board.</summary>
    public GrantedRewards ClaimRemainingRewards()
    {
        ClaimPendingLevelChest(null);
        IsEventFinished = true;
        return TakeRemainingRewards().GrantReward($"{BoardWeekHandler.GetEventTag(Index)}_unclaimedrewards");
    }

    /// <summary>
    /// Removes currency items from the board, the inventory and the won items, and returns what a tap on them would have granted. Items
    /// that were never freed are not included.
    /// </summary>
    public List<RewardEntry> TakeRemainingRewards()
    {
        var remainingRewards = FindRemainingRewards().CombineEqualRewards();
        foreach (var position in Positions)
        {
            if (FindRewardOfCurrencyItem(position.FindUncoveredItem().ToItemInfo()) != null)
                position.Item = null;
        }
        Inventory.InventoryItems.RemoveAll(item => FindRewardOfCurrencyItem(item.ToItemInfo()) != null);
        ActiveRewards.RemoveAll(won => FindRewardOfCurrencyItem(won.ToItemInfo()) != null);
        return remainingRewards;
    }

    private IEnumerable<RewardEntry> FindRemainingRewards()
    {
        var boardItems = Positions.Select(position => position.FindUncoveredItem().ToItemInfo());
        var inventoryItems = Inventory.InventoryItems.Select(item => item.ToItemInfo());
        var wonItems = ActiveRewards.Select(won => won.ToItemInfo());
        return boardItems.Concat(inventoryItems).Concat(wonItems).Select(FindRewardOfCurrencyItem).OfType<RewardEntry>();
    }

    /// <summary>Returns null for the event's own energy, which the main board does not have. It is worthless outside the event.</summary>
    private static RewardEntry? FindRewardOfCurrencyItem(ItemInfo itemInfo) =>
        CurrentGame.MainBoardData.GetItemDataWithoutReplacement(itemInfo, skipWarning: true) is CollectableBoardItem currencyItem
            ? RewardEntry.CreateCurrency(itemInfo.SetID, currencyItem.GetRewardAmount())
            : null;
}
