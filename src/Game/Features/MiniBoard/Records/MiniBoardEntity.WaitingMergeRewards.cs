namespace RibbonRoom;

// What waits for a free cell belongs to an item. Merged again, the new item takes it over.
public abstract partial class MiniBoardEntity
{
    public void AddWaitingMergeReward(MiniBoardItemEntity owner, MiniBoardRewardEntity reward)
    {
        var waitingRewards = MergedRewardsQueue.FirstOrDefault(waiting => waiting.ItemEntity == owner);
        if (waitingRewards == null)
        {
            waitingRewards = new() { ItemEntity = owner };
            MergedRewardsQueue.Enqueue(waitingRewards);
        }
        waitingRewards.MergedRewards.Enqueue(reward);
    }

    /// <summary>What belonged to the merged items belongs to the one they have become.</summary>
    public void MoveWaitingRewardsToMergedItem(List<MiniBoardItemEntity> merged, MiniBoardItemEntity created)
    {
        var waitingForMerged = MergedRewardsQueue.Where(waiting => waiting.ItemEntity is { } owner && merged.Contains(owner)).ToList();
        if (waitingForMerged.Count == 0)
            return;
        var waitingForCreated = new MiniBoardProgressionMergedRewards
        {
            ItemEntity = created,
            MergedRewards = new(waitingForMerged.SelectMany(waiting => waiting.MergedRewards)),
        };
        MergedRewardsQueue = new(MergedRewardsQueue.Except(waitingForMerged).Append(waitingForCreated));
    }

    /// <summary>Gathers all that waits for the piece that opened the door, which goes on to the next room.</summary>
    public void MoveAllWaitingRewardsTo(ItemInfo kind)
    {
        var targetRewards = MergedRewardsQueue.FirstOrDefault(waiting => waiting.ItemEntity is { } owner && owner.ToItemInfo() == kind);
        var gathered = new MiniBoardProgressionMergedRewards { ItemEntity = targetRewards?.ItemEntity ?? new(kind) };
        // The piece's own rewards come first.
        foreach (var waiting in MergedRewardsQueue.OrderByDescending(waiting => waiting == targetRewards))
        foreach (var reward in waiting.MergedRewards)
            gathered.MergedRewards.Enqueue(reward);
        MergedRewardsQueue = new();
        if (gathered.MergedRewards.Count > 0)
            MergedRewardsQueue.Enqueue(gathered);
    }

    /// <summary>The item beside which waiting things appear: their own, or else another of its kind.</summary>
    public MiniBoardItemEntity? FindRewardOriginItem(MiniBoardItemEntity? owner)
    {
        if (owner == null)
            return null;
        if (MiniBoardAreaEntity.GetItemCoordinate(owner) != Coordinate.empty)
            return owner;
        var positionOfSameKind = MiniBoardAreaEntity.Positions.Find(position =>
            position.Item is { } item && item.IsMovable() && item.IsSameLevelAndSet(owner)
        );
        return positionOfSameKind?.Item;
    }

    /// <summary>A record that was read from a file holds copies of the items on the board.</summary>
    public void ReconnectRewardOwners()
    {
        foreach (var waiting in MergedRewardsQueue)
        {
            if (waiting.ItemEntity is not { } copy)
                continue;
            var itemOnBoard = MiniBoardAreaEntity.Positions.Find(position => position.Index == copy.BoardIndex)?.Item;
            if (itemOnBoard != null && itemOnBoard.IsSameLevelAndSet(copy))
                waiting.ItemEntity = itemOnBoard;
        }
    }
}
