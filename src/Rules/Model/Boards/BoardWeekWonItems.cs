namespace RibbonRoom;

/// <summary>The items that the player has won in a board week and not yet put on its board.</summary>
public static class BoardWeekWonItems
{
    extension(BoardWeekEntity eventRun)
    {
        /// <summary>
        /// Adds won items to the list, in front of the won spawners. Items that don't exist on the event's board go to the main board.
        /// </summary>
        public void AddWonItem(BoardData boardData, int itemSetId, int level, string reason, int itemCount = 1)
        {
            var data = boardData.GetItemData(itemSetId, level, skipWarning: true);
            for (var i = 0; i < Math.Max(1, itemCount); i++)
            {
                if (data == null)
                    CurrentGame.Player?.User.AddWonItem(itemSetId, level, reason);
                else
                    eventRun.AddAndReportWonItem(boardData, data, new(itemSetId, level), reason);
            }
        }

        private void AddAndReportWonItem(BoardData boardData, BoardItemData data, ItemInfo item, string reason)
        {
            var history = ItemOriginRecord.CreateForOneItem(item, reason);
            eventRun.InsertWonItemBeforeSpawners(boardData, new(item.SetID, item.Level, history));
            if (reason != "")
                EventBus<AnalyticsEvents.RewardAddedToRewardsArea>.Raise(new(CurrentGame.Player!, data, $"{reason}_{boardData.Label}"));
        }

        private void InsertWonItemBeforeSpawners(BoardData boardData, WonItemEntity wonItem)
        {
            var firstSpawnerIndex = eventRun.ActiveRewards.FindIndex(won =>
                boardData.GetItemData(won.SetID, won.Level, skipWarning: true)?.CanSpawnItems() == true
            );
            eventRun.ActiveRewards.Insert(firstSpawnerIndex < 0 ? eventRun.ActiveRewards.Count : firstSpawnerIndex, wonItem);
        }

        /// <summary>Adds the items of a reward to the won items.</summary>
        /// <param name="boardData">Null if the event has ended.</param>
        public void GrantRewardItem(BoardData? boardData, LevelUpItemReward reward, string reason)
        {
            if (boardData == null)
                eventRun.GrantRewardItemAfterEvent(reward, reason);
            else
                eventRun.AddWonItem(boardData, reward.ItemSet, reward.ItemLevel, reason, reward.Amount);
        }

        /// <summary>
        /// Adds a reward to the won items of the main board if the item exists there. Other items are kept with the event's won items, in
        /// case the event has ended too early due to a wrong clock and continues.
        /// </summary>
        private void GrantRewardItemAfterEvent(LevelUpItemReward reward, string reason)
        {
            var amount = Math.Max(1, reward.Amount);
            var isOnMainBoard =
                CurrentGame.MainBoardData.GetItemInCurrentChainVersion(reward.ItemSet, reward.ItemLevel, skipWarning: true) != null;
            if (isOnMainBoard)
                CurrentGame.Player?.User.AddWonItem(reward.ItemSet, reward.ItemLevel, reason, amount);
            else
                eventRun.KeepWonItemsInCaseEventContinues(new(reward.ItemSet, reward.ItemLevel), amount, reason);
        }

        private void KeepWonItemsInCaseEventContinues(ItemInfo item, int amount, string reason)
        {
            for (var i = 0; i < amount; i++)
                eventRun.ActiveRewards.Add(new(item.SetID, item.Level, ItemOriginRecord.CreateForOneItem(item, reason)));
        }
    }
}
