namespace RibbonRoom;

/// <summary>The items in the rewards area, which the player has won and not yet put on the main board.</summary>
public static class WonItems
{
    extension(UserEntity user)
    {
        /// <summary>Adds won items to the list, after those of the same type.</summary>
        /// <param name="keepsExactSet">
        /// True to add an item of exactly this set, even if another set has replaced it at the player's current level.
        /// </param>
        public void AddWonItem(int itemSetId, int level, string reason, int itemCount = 1, int featureID = 0, bool keepsExactSet = false)
        {
            if (!IsKnownMainBoardItem(itemSetId, level, reason))
                return;
            var itemInfo = keepsExactSet ? new ItemInfo(itemSetId, level) : new ItemInfo(itemSetId, level).ToCurrentVersionOfItem();
            for (int i = 0; i < itemCount; i++)
            {
                var wonItem = new WonItemEntity(itemInfo.SetID, level, featureID, ItemOriginRecord.CreateForOneItem(itemInfo, reason));
                user.InsertWonItemInOrder(wonItem);
                CurrentGame.RunningFeatures?.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnItemWon), feature =>
                    feature.OnItemWon(wonItem.ToItemInfo())
                );
            }
            ReportWonItem(itemInfo, itemCount, reason);
        }

        public void RemoveWonItemsOfSet(int itemSetId)
        {
            user.ActiveRewards.RemoveAll(reward => reward.SetID == itemSetId);
            user.SavePlayerData();
        }

        public void RemoveWonItem(WonItemEntity wonItem) => user.ActiveRewards.Remove(wonItem);

        public void RemoveAllWonItems() => user.ActiveRewards.Clear();

        /// <summary>
        /// Moves the matching won items to the start of the list. The player gets them last, because items are taken from the end of the list.
        /// </summary>
        public void MoveWonItemsBehindOthers(Predicate<WonItemEntity> shouldMove)
        {
            foreach (var reward in user.ActiveRewards.FindAll(shouldMove).AsEnumerable().Reverse())
            {
                user.RemoveWonItem(reward);
                user.ActiveRewards.Insert(0, reward);
            }
            user.SavePlayerData();
            EventRaiser.RequestRewardsAreaUpdate();
        }

        /// <returns>True if the order has changed.</returns>
        public bool SortWonItemsByType()
        {
            var sorted = user.ActiveRewards.Order().ToList();
            if (sorted.SequenceEqual(user.ActiveRewards))
                return false;
            user.ActiveRewards.Clear();
            user.ActiveRewards.AddRange(sorted);
            LogManager.LogAlways("Fixed sorting discrepancies in ActiveRewards list");
            return true;
        }

        private void InsertWonItemInOrder(WonItemEntity wonItem)
        {
            int nextItemIndex = user.ActiveRewards.FindIndex(other => other.CompareTo(wonItem) > 0);
            user.ActiveRewards.Insert(nextItemIndex < 0 ? user.ActiveRewards.Count : nextItemIndex, wonItem);
        }
    }

    /// <summary>Moves a won item from the rewards area to a free position of a saved board.</summary>
    /// <returns>The item on the board.</returns>
    public static ItemEntity MoveToBoard(this WonItemEntity wonItem, ISavedBoard save, BoardData board, BoardPositionEntity position)
    {
        var item = ItemEntityFactory.Create(wonItem.ToItemInfo().ToSavedItem(), wonItem.RewardHistoryEntity);
        BoardPositionEntity.SetItems((position, ItemStartState.Initialize(item, board)));
        save.RewardsAreaItems.Remove(wonItem);
        return item;
    }

    public static bool IsDailyChallengeItem(int itemSetId) =>
        CurrentGame.RunningFeatures?.GetHandler<IFeatureWithItemsForOneDay>()?.ItemSetIdsForOneDay.Contains(itemSetId) == true;

    /// <summary>Returns false for an item that the main board does not have. Such an item would block the won items behind it.</summary>
    private static bool IsKnownMainBoardItem(int itemSetId, int level, string grantReason)
    {
        if (CurrentGame.MainBoardData.GetItemInCurrentChainVersion(itemSetId, level, skipWarning: true) != null)
            return true;
        LogManager.LogWarningAlways($"There is no item {itemSetId}_{level}; '{grantReason}' gave none");
        return false;
    }

    private static void ReportWonItem(ItemInfo itemInfo, int itemCount, string reason)
    {
        if (string.IsNullOrEmpty(reason))
            return;
        EventBus<AnalyticsEvents.RewardAddedToRewardsArea>.Raise(
            new()
            {
                PlayerSave = CurrentGame.Player!,
                BoardItemData = CurrentGame.MainBoardData.GetItemData(itemInfo)!,
                Reason = reason,
                Amount = itemCount,
            }
        );
    }
}
