namespace RibbonRoom;

/// <summary>
/// Changes the saved room of the doll's house. Create a new object for each change, because each event run has a save of its own.
/// </summary>
public sealed partial class SavedMiniBoard(MiniBoardEntity save, MiniBoardData board, MiniBoardRoomsAndItemsConfig config)
{
    /// <summary>The highest level of a box that is opened by a merge next to it.</summary>
    public const int MaxBoxLevelOpenedByMerge = 4;

    private List<MiniBoardPositionEntity> Positions => save.MiniBoardAreaEntity.Positions;

    /// <summary>Creates a new room, or repairs the items of a saved one. Returns the items that are in it.</summary>
    public List<MiniBoardItemEntity> PrepareRoom(MiniBoardInitialLayout initialLayout)
    {
        var isNewRoom = Positions.Count == 0;
        if (isNewRoom)
            save.MiniBoardAreaEntity.CreatePositions(initialLayout);
        return Positions.FindAll(position => position.HasItem()).ConvertAll(position => PutItem(position, position.Item!));
    }

    public MiniBoardChange MoveItem(MiniBoardPositionEntity from, MiniBoardPositionEntity to)
    {
        PutItem(to, from.Item!);
        return RemoveItem(from);
    }

    /// <summary>Swaps two neighbors. If the dragged item comes from further away, the other item moves to the nearest free cell.</summary>
    public MiniBoardChange SwapItems(MiniBoardPositionEntity dragged, MiniBoardPositionEntity target)
    {
        var (draggedItem, displacedItem) = (dragged.Item!, target.Item!);
        dragged.Item = null;
        var areNeighbors = Coordinate.Distance(dragged.Index, target.Index) <= 1;
        PutItem(areNeighbors ? dragged : GetFreePositionsNear(target.Index)[0], displacedItem);
        PutItem(target, draggedItem);
        return new([]);
    }

    /// <summary>
    /// Merges two items and places the rewards on the nearest free cells, presents last. Rewards without a free cell are placed later.
    /// </summary>
    public MiniBoardChange MergeItems(MiniBoardPositionEntity dragged, MiniBoardPositionEntity target, ItemInfo mergedKind)
    {
        var (draggedItem, targetItem) = (dragged.Item!, target.Item!);
        dragged.Item = null;
        var merged = PutItem(target, new(mergedKind));
        save.AssignMergeRewardsToCreatedItem([draggedItem, targetItem], merged);
        var unboxedItems = OpenBoxesBeside(target.Index);

        var configuredRewards = config.ItemMergeRewardList.Find(merge => merge.SetIDLevel == $"{targetItem.ToItemInfo()}")?.Rewards ?? [];
        var rewards = new MergeRewardsWaitingForCell
        {
            ItemEntity = merged,
            MergedRewards = new(new MiniBoardMergeRewards(board).CreateRewards(configuredRewards)),
        };
        var placedRewards = PlaceRewards(rewards);
        foreach (var reward in rewards.MergedRewards)
            save.AddMergeRewardWaitingForCell(merged, reward);
        return new([new(merged, target.Index), .. placedRewards, .. PlaceWaitingRewards()])
        {
            ItemFromPlayerAction = merged,
            UnboxedItems = unboxedItems,
        };
    }

    /// <summary>Moves an item from the reward bubble to a random free cell.</summary>
    public MiniBoardChange PlaceItemFromRewardBubble(MiniBoardRewardEntity reward)
    {
        save.ActiveRewards.Remove(reward);
        var position = Rng.PickElement(Positions.FindAll(position => position.IsFree()));
        var item = PutItem(position, reward.ToItemEntity());
        return new([new(item, position.Index)]) { ItemFromPlayerAction = item };
    }

    public MiniBoardChange CollectCurrency(MiniBoardPositionEntity position, CollectableBoardItem currency, string reasonForAnalytics)
    {
        var change = RemoveItem(position);
        CurrentGame.Player!.Wallet.Add((CollectableType)currency.SetID, currency.GetRewardAmount(), reasonForAnalytics);
        return change;
    }

    public MiniBoardChange OpenPresent(MiniBoardPositionEntity position, string reasonForAnalytics)
    {
        var present = position.Item!.GameMainReward;
        return RemoveItem(position) with { RewardsFromPresent = present.GrantReward(reasonForAnalytics) };
    }

    /// <summary>Removes an item. Rewards of earlier merges may take its cell.</summary>
    public MiniBoardChange RemoveItem(MiniBoardPositionEntity position)
    {
        position.Item = null;
        return new(PlaceWaitingRewards());
    }

    /// <summary>Places the rewards of earlier merges that found no free cell.</summary>
    public List<NewMiniBoardItem> PlaceWaitingRewards()
    {
        var placedRewards = save.MergedRewardsQueue.SelectMany(PlaceRewards).ToList();
        save.MergedRewardsQueue = new(save.MergedRewardsQueue.Where(waiting => waiting.MergedRewards.Count > 0));
        return placedRewards;
    }

    /// <summary>Places as many rewards as there are free cells, and removes them from the waiting ones.</summary>
    private List<NewMiniBoardItem> PlaceRewards(MergeRewardsWaitingForCell waiting)
    {
        var owner = save.FindItemNearWhichRewardsAppear(waiting.ItemEntity);
        if (owner == null)
            return [];
        List<NewMiniBoardItem> placed = [];
        foreach (var position in GetFreePositionsNear(owner.BoardIndex))
            if (waiting.MergedRewards.TryDequeue(out var reward))
                placed.Add(new(PutItem(position, reward.ToItemEntity()), owner.BoardIndex));
        return placed;
    }

    private List<MiniBoardItemEntity> OpenBoxesBeside(Coordinate mergePosition)
    {
        var boxedItems = Positions
            .FindAll(position => position.HasItem() && (position.Index - mergePosition).GetSquaredMagnitude() == 1)
            .ConvertAll(position => position.Item!)
            .FindAll(item => item is { IsBoxed: true, UnboxLevel: <= MaxBoxLevelOpenedByMerge });
        boxedItems.ForEach(item => item.IsBoxed = false);
        return boxedItems;
    }

    /// <summary>Returns the free positions, nearest first.</summary>
    private List<MiniBoardPositionEntity> GetFreePositionsNear(Coordinate coordinate) =>
        [.. Positions.Where(position => position.IsFree()).OrderBy(position => (position.Index - coordinate).GetSquaredMagnitude())];

    /// <summary>Puts an item on a position. An item that the configuration no longer contains is replaced by another one.</summary>
    private MiniBoardItemEntity PutItem(MiniBoardPositionEntity position, MiniBoardItemEntity item)
    {
        var kind = board.GetItemOrReplacementIfMissing(item.ToItemInfo());
        (item.SetID, item.Level, item.BoardIndex) = (kind.SetID, kind.Level, position.Index);
        var isUnfilledCrate = board.GetItemData(kind) is PerishableSpawnerBoardItem && item.CurrentCapacity <= 0;
        if (isUnfilledCrate)
            item.CurrentCapacity = FindCrateSettings(kind.SetID)?.Capacity ?? 1;
        return position.Item = item;
    }
}

/// <summary>What a change has done to the room.</summary>
/// <param name="NewItems">In the order in which they were created.</param>
public sealed record MiniBoardChange(List<NewMiniBoardItem> NewItems)
{
    /// <summary>The item that the player has made, or taken out of the reward bubble or a crate. Only this item can complete the room.</summary>
    public MiniBoardItemEntity? ItemFromPlayerAction { get; init; }

    public List<MiniBoardItemEntity> UnboxedItems { get; init; } = [];

    public GrantedRewards? RewardsFromPresent { get; init; }
}

/// <param name="Origin">The cell from which the item flies to its own cell.</param>
public readonly record struct NewMiniBoardItem(MiniBoardItemEntity Item, Coordinate Origin);
