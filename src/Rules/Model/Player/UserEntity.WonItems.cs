namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>Returns false for an item that the main board does not have. Such an item would block the won items behind it.</summary>
    public static bool IsKnownMainBoardItem(int itemSetId, int level, string grantReason)
    {
        if (CurrentGame.MainBoardData.GetItemInCurrentChainVersion(itemSetId, level, skipWarning: true) != null)
            return true;
        LogManager.LogWarningAlways($"There is no item {itemSetId}_{level}; '{grantReason}' gave none");
        return false;
    }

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
            InsertWonItemInOrder(wonItem);
            EventBus<BoardEvents.RewardsAreaItemAdded>.Raise(new() { ItemSetId = itemInfo.SetID, ItemLevel = level });
        }
        ReportWonItem(itemInfo, itemCount, reason);
    }

    public void RemoveWonItemsOfSet(int itemSetId)
    {
        ActiveRewards.RemoveAll(reward => reward.SetID == itemSetId);
        SavePlayerData();
    }

    public void RemoveWonItem(WonItemEntity wonItem) => ActiveRewards.Remove(wonItem);

    public void RemoveAllWonItems() => ActiveRewards.Clear();

    /// <summary>
    /// Moves the matching won items to the start of the list. The player gets them last, because items are taken from the end of the list.
    /// </summary>
    public void MoveWonItemsBehindOthers(Predicate<WonItemEntity> shouldMove)
    {
        foreach (var reward in ActiveRewards.FindAll(shouldMove).AsEnumerable().Reverse())
        {
            RemoveWonItem(reward);
            ActiveRewards.Insert(0, reward);
        }
        SavePlayerData();
        EventRaiser.RequestRewardsAreaUpdate();
    }

    /// <returns>True if the order has changed.</returns>
    public bool SortWonItemsByType()
    {
        var sorted = ActiveRewards.Order().ToList();
        if (sorted.SequenceEqual(ActiveRewards))
            return false;
        ActiveRewards.Clear();
        ActiveRewards.AddRange(sorted);
        LogManager.LogAlways("Fixed sorting discrepancies in ActiveRewards list");
        return true;
    }

    public bool IsDailyChallengeItem(int itemSetId) =>
        CurrentGame.RunningFeatures?.GetDailyChallengeItemSetIds().Contains(itemSetId) == true;

    private void InsertWonItemInOrder(WonItemEntity wonItem)
    {
        int nextItemIndex = ActiveRewards.FindIndex(other => other.CompareTo(wonItem) > 0);
        ActiveRewards.Insert(nextItemIndex < 0 ? ActiveRewards.Count : nextItemIndex, wonItem);
    }

    private static void ReportWonItem(ItemInfo itemInfo, int itemCount, string reason)
    {
        if (string.IsNullOrEmpty(reason))
            return;
        var data = CurrentGame.ShownBoardData.GetItemData(itemInfo, skipWarning: true) ?? CurrentGame.MainBoardData.GetItemData(itemInfo);
        EventBus<AnalyticsEvents.RewardAddedToRewardsArea>.Raise(
            new()
            {
                PlayerSave = CurrentGame.Player!,
                BoardItemData = data!,
                Reason = reason,
                Amount = itemCount,
            }
        );
    }
}
