namespace RibbonRoom;

// What waits for a free cell belongs to an item. Merged again, the new item takes it over.
public abstract partial class MiniBoardEntity
{
    public void AddWaitingMergeReward(MiniBoardItemEntity owner, MiniBoardRewardEntity reward)
    {
        var record = MergedRewardsQueue.FirstOrDefault(waiting => waiting.ItemEntity == owner);
        if (record == null)
            MergedRewardsQueue.Enqueue(record = new() { ItemEntity = owner });
        record.MergedRewards.Enqueue(reward);
    }

    /// <summary>What belonged to the merged items belongs to the one they have become.</summary>
    public void MoveWaitingRewardsToMergedItem(List<MiniBoardItemEntity> merged, MiniBoardItemEntity created)
    {
        var found = MergedRewardsQueue.Where(record => record.ItemEntity is { } owner && merged.Contains(owner)).ToList();
        if (found.Count == 0)
            return;
        var heir = new MiniBoardProgressionMergedRewards
        {
            ItemEntity = created,
            MergedRewards = new(found.SelectMany(record => record.MergedRewards)),
        };
        MergedRewardsQueue = new(MergedRewardsQueue.Except(found).Append(heir));
    }

    /// <summary>Gathers all that waits for the piece that opened the door, which goes on to the next room.</summary>
    public void MoveAllWaitingRewardsTo(ItemInfo kind)
    {
        var target = MergedRewardsQueue.FirstOrDefault(record => record.ItemEntity is { } owner && owner.ToItemInfo() == kind);
        var rewards = (target?.MergedRewards ?? []).Concat(
            MergedRewardsQueue.Where(record => record != target).SelectMany(record => record.MergedRewards)
        );
        var gathered = new MiniBoardProgressionMergedRewards { ItemEntity = target?.ItemEntity ?? new(kind), MergedRewards = new(rewards) };
        MergedRewardsQueue = gathered.MergedRewards.Count > 0 ? new([gathered]) : new();
    }

    /// <summary>The item beside which waiting things appear: their own, or else another of its kind.</summary>
    public MiniBoardItemEntity? FindRewardOriginItem(MiniBoardItemEntity? owner) =>
        owner == null ? null
        : MiniBoardAreaEntity.GetItemCoordinate(owner) != Coordinate.empty ? owner
        : MiniBoardAreaEntity
            .Positions.Find(position => position.Item is { } item && item.IsMovable() && item.IsSameLevelAndSet(owner))
            ?.Item;

    /// <summary>A record that was read from a file holds copies of the items on the board.</summary>
    public void ReconnectRewardOwners()
    {
        foreach (var record in MergedRewardsQueue)
            if (record.ItemEntity is { } copy)
                record.ItemEntity = MiniBoardAreaEntity
                    .Positions.Find(position =>
                        position.Index == copy.BoardIndex && position.Item is { } item && item.IsSameLevelAndSet(copy)
                    )
                    ?.Item
                    ?? copy;
    }
}
