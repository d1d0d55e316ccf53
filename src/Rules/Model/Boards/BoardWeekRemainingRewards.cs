namespace RibbonRoom;

/// <summary>When the board of an event closes, the player keeps all currencies on it.</summary>
public static class BoardWeekRemainingRewards
{
    extension(BoardWeekEntity eventRun)
    {
        public bool HasRemainingRewards() => eventRun.FindRewardsOfAllCurrencyItems().Any();

        /// <summary>
        /// Ends the event run. Grants the unopened chest and all currencies that are left on the board. A reward that can't be granted is
        /// left out, so that the event can still end.
        /// </summary>
        public GrantedRewards ClaimRemainingRewards()
        {
            GrantedRewards remainingRewards = new([]);
            SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
            {
                runStep(() => eventRun.ClaimPendingLevelChest(null));
                eventRun.IsEventFinished = true;
                runStep(() =>
                    remainingRewards = eventRun
                        .ConvertCurrencyItemsToRewards()
                        .GrantReward($"{BoardWeekConfig.GetEventTag(eventRun.Index)}_unclaimedrewards")
                );
            });
            return remainingRewards;
        }

        /// <summary>
        /// Removes all currency items from the board, the inventory and the won items, and returns their currencies. Covered items stay on
        /// the board.
        /// </summary>
        public List<RewardEntry> ConvertCurrencyItemsToRewards()
        {
            var rewardsOfRemovedItems = eventRun.FindRewardsOfAllCurrencyItems().CombineEqualRewards();
            foreach (var position in eventRun.Positions)
            {
                if (FindRewardOfCurrencyItem(position.FindAccessibleItem().ToItemInfo()) != null)
                    position.Item = null;
            }
            eventRun.Inventory.InventoryItems.RemoveAll(item => FindRewardOfCurrencyItem(item.ToItemInfo()) != null);
            eventRun.ActiveRewards.RemoveAll(won => FindRewardOfCurrencyItem(won.ToItemInfo()) != null);
            return rewardsOfRemovedItems;
        }

        private IEnumerable<RewardEntry> FindRewardsOfAllCurrencyItems() =>
            eventRun
                .GetOwnedItems(ItemPlaces.AccessibleOnBoard | ItemPlaces.Inventory | ItemPlaces.RewardsArea)
                .Select(FindRewardOfCurrencyItem)
                .OfType<RewardEntry>();
    }

    /// <summary>
    /// Returns the currency that the item contains, or null for other items and for the event's own energy, which is worthless outside the
    /// event.
    /// </summary>
    private static RewardEntry? FindRewardOfCurrencyItem(ItemInfo itemInfo) =>
        CurrentGame.MainBoardData.GetItemData(itemInfo, skipWarning: true) is CollectableBoardItem currencyItem
            ? RewardEntry.CreateForCurrency(itemInfo.SetID, currencyItem.GetRewardAmount())
            : null;
}
