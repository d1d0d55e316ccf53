namespace RibbonRoom;

// When the event's board closes, the player keeps all currencies on it.
public partial class BoardWeekEntity
{
    public bool HasRemainingRewards() => FindRewardsOfAllCurrencyItems().Any();

    /// <summary>
    /// Ends the event run. Grants the unopened chest and all currencies that are left on the board. A reward that can't be granted is left
    /// out, so that the event can still end.
    /// </summary>
    public GrantedRewards ClaimRemainingRewards()
    {
        GrantedRewards remainingRewards = new([]);
        SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
        {
            runStep(() => ClaimPendingLevelChest(null));
            IsEventFinished = true;
            runStep(() =>
                remainingRewards = ConvertCurrencyItemsToRewards().GrantReward($"{BoardWeekConfig.GetEventTag(Index)}_unclaimedrewards")
            );
        });
        return remainingRewards;
    }

    /// <summary>
    /// Removes all currency items from the board, the inventory and the won items, and returns their currencies. Covered items stay on the
    /// board.
    /// </summary>
    public List<RewardEntry> ConvertCurrencyItemsToRewards()
    {
        var rewardsOfRemovedItems = FindRewardsOfAllCurrencyItems().CombineEqualRewards();
        foreach (var position in Positions)
        {
            if (FindRewardOfCurrencyItem(position.FindAccessibleItem().ToItemInfo()) != null)
                position.Item = null;
        }
        Inventory.InventoryItems.RemoveAll(item => FindRewardOfCurrencyItem(item.ToItemInfo()) != null);
        ActiveRewards.RemoveAll(won => FindRewardOfCurrencyItem(won.ToItemInfo()) != null);
        return rewardsOfRemovedItems;
    }

    private IEnumerable<RewardEntry> FindRewardsOfAllCurrencyItems() =>
        this.GetOwnedItems(ItemPlaces.AccessibleOnBoard | ItemPlaces.Inventory | ItemPlaces.RewardsArea)
            .Select(FindRewardOfCurrencyItem)
            .OfType<RewardEntry>();

    /// <summary>
    /// Returns the currency that the item contains, or null for other items and for the event's own energy, which is worthless outside the
    /// event.
    /// </summary>
    private static RewardEntry? FindRewardOfCurrencyItem(ItemInfo itemInfo) =>
        CurrentGame.MainBoardData.GetItemData(itemInfo, skipWarning: true) is CollectableBoardItem currencyItem
            ? RewardEntry.CreateForCurrency(itemInfo.SetID, currencyItem.GetRewardAmount())
            : null;
}
