namespace RibbonRoom;

// Manages the rewards of merges for which the board had no free cell. If the item that a merge created is merged again, its rewards are
// moved to the new item.
public abstract partial class MiniBoardEntity
{
    public void AddMergeRewardWaitingForCell(MiniBoardItemEntity owner, MiniBoardRewardEntity reward)
    {
        var waitingRewards = MergedRewardsQueue.FirstOrDefault(waiting => waiting.ItemEntity == owner);
        if (waitingRewards == null)
        {
            waitingRewards = new() { ItemEntity = owner };
            MergedRewardsQueue.Enqueue(waitingRewards);
        }
        waitingRewards.MergedRewards.Enqueue(reward);
    }

    /// <summary>Moves the waiting rewards of two merged items to the new item.</summary>
    public void AssignMergeRewardsToCreatedItem(List<MiniBoardItemEntity> mergedItems, MiniBoardItemEntity createdItem)
    {
        var waitingForMerged = MergedRewardsQueue.Where(waiting => waiting.ItemEntity is { } owner && mergedItems.Contains(owner)).ToList();
        if (waitingForMerged.Count == 0)
            return;
        var waitingForCreated = new MergeRewardsWaitingForCell
        {
            ItemEntity = createdItem,
            MergedRewards = new(waitingForMerged.SelectMany(waiting => waiting.MergedRewards)),
        };
        MergedRewardsQueue = new(MergedRewardsQueue.Except(waitingForMerged).Append(waitingForCreated));
    }

    /// <summary>Moves all waiting rewards to the piece of furniture that the player takes to the next room.</summary>
    public void AttachWaitingMergeRewardsToItem(ItemInfo itemForNextRoom)
    {
        var entryOfItem = MergedRewardsQueue.FirstOrDefault(waiting => waiting.ItemEntity?.ToItemInfo() == itemForNextRoom);
        var ownRewards = entryOfItem?.MergedRewards ?? new();
        var rewardsOfOtherItems = MergedRewardsQueue.Where(waiting => waiting != entryOfItem).SelectMany(waiting => waiting.MergedRewards);
        var allRewards = new Queue<MiniBoardRewardEntity>(ownRewards.Concat(rewardsOfOtherItems));
        MergedRewardsQueue = new();
        if (allRewards.Count > 0)
            MergedRewardsQueue.Enqueue(new() { ItemEntity = entryOfItem?.ItemEntity ?? new(itemForNextRoom), MergedRewards = allRewards });
    }

    /// <summary>Returns the item near which waiting rewards appear: their owner, or else another item of the same kind.</summary>
    public MiniBoardItemEntity? FindItemNearWhichRewardsAppear(MiniBoardItemEntity? rewardOwner)
    {
        if (rewardOwner == null)
            return null;
        if (MiniBoardAreaEntity.GetItemCoordinate(rewardOwner) != Coordinate.noPosition)
            return rewardOwner;
        var positionOfSameKind = MiniBoardAreaEntity.Positions.Find(position =>
            position.Item is { } item && item.IsMovable() && item.HasSameLevelAndSet(rewardOwner)
        );
        return positionOfSameKind?.Item;
    }

    /// <summary>Makes the waiting rewards refer to the item objects on the board. A loaded save contains copies of these objects.</summary>
    public void LinkMergeRewardsToBoardItems()
    {
        foreach (var waiting in MergedRewardsQueue)
        {
            if (waiting.ItemEntity is not { } copy)
                continue;
            var itemOnBoard = MiniBoardAreaEntity.Positions.Find(position => position.Index == copy.BoardIndex)?.Item;
            if (itemOnBoard != null && itemOnBoard.HasSameLevelAndSet(copy))
                waiting.ItemEntity = itemOnBoard;
        }
    }
}
