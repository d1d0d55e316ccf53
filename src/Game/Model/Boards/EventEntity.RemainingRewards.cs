namespace RibbonRoom;

// Coins, gems and the like are the player's own, wherever they lie as the board closes.
public partial class EventEntity
{
    public bool HasRemainingRewards() => FindRemainingRewards().Any();

    /// <summary>Ends the turn, and pays once what was still open or lay there.</summary>
    public GrantedRewards ClaimRemainingRewards()
    {
        ClaimPendingLevelChest(null);
        IsEventFinished = true;
        return RemoveRemainingRewards().GrantReward($"{BoardWeekHandler.GetEventTag(Index)}_unclaimedrewards");
    }

    /// <summary>
    /// Her currencies from the board, the bag and the won items, for what a tap would have paid. What she has never freed was not hers yet.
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

    /// <summary>The main board doesn't know the event's own energy, which is worth nothing outside.</summary>
    private static RewardEntry? FindCurrencyReward(ItemInfo itemInfo) =>
        CurrentGame.MainBoardData.GetExactItemData(itemInfo, skipWarning: true) is BoardItemCollectable piece
            ? RewardEntry.CreateCurrency(itemInfo.SetID, piece.GetRewardAmount())
            : null;
}
