namespace RibbonRoom;

public sealed partial class MiniBoardProgressionController
{
    /// <summary>Throws an item out of the reward bubble onto a random free cell. Returns false if no cell is free.</summary>
    public bool TrySpawnItemAtRandomPosition(MiniBoardItemEntity entity, Node startNode)
    {
        var free = Grid.GetFreePositions().ToList();
        if (AreItemMovesBlocked || free.Count == 0)
            return false;
        var position = Rng.PickElement(free);
        OnItemCreated(CreateAndFlyItemToPosition(position, entity, startNode.WorldPosition));
        return true;
    }

    /// <summary>Places the rewards of earlier merges that found no free cell.</summary>
    public void PlaceMergeRewardsWaitingForCell()
    {
        var savedBoard = Handler.SavedProgress;
        if (AreItemMovesBlocked || savedBoard.MergedRewardsQueue.Count == 0)
            return;
        var placedCount = 0;
        foreach (var waiting in savedBoard.MergedRewardsQueue)
            placedCount += MoveRewardsToCellsNearMergedItem(waiting);
        if (placedCount == 0)
            return;
        savedBoard.MergedRewardsQueue = new(savedBoard.MergedRewardsQueue.Where(waiting => waiting.MergedRewards.Count > 0));
        SavePlayerData();
    }

    /// <returns>The number of rewards for which there was a free cell.</returns>
    private int MoveRewardsToCellsNearMergedItem(MergeRewardsWaitingForCell waiting)
    {
        var owner = Handler.SavedProgress.FindItemNearWhichRewardsAppear(waiting.ItemEntity);
        if (owner == null)
            return 0;
        var from = Grid.GetPosition(owner.BoardIndex)!.Cell.Node.WorldPosition;
        var freePositions = Grid.GetFreePositionsNear(owner.BoardIndex);
        var placeableCount = Math.Min(freePositions.Count, waiting.MergedRewards.Count);
        for (var i = 0; i < placeableCount; i++)
        {
            var reward = waiting.MergedRewards.Dequeue();
            CreateAndFlyItemToPosition(freePositions[i], reward.ToItemEntity(), from);
        }
        return placeableCount;
    }

    /// <summary>Removes all items except those that are fixed to the board, such as a door.</summary>
    public void RemoveAllExceptFixedItems()
    {
        foreach (var item in Grid.Items.Where(item => item.Data is not ImmovableBoardItem).ToList())
            RemoveItem(item);
        SavePlayerData();
    }

    private void RemoveItem(MiniBoardItemController item)
    {
        var position = Grid.GetPosition(item.Entity.BoardIndex);
        if (position == null || position.Item != item)
            return;
        if (SelectedPosition == position)
            DeselectItem();
        position.Item = null;
        position.SavedPosition.Item = null;
        item.DestroyItem();
    }

    /// <summary>Creates the view of a saved item. An item that the configuration no longer contains is replaced by another one.</summary>
    private MiniBoardItemController CreateItem(MiniBoardItemEntity entity)
    {
        ReplaceItemIfMissingInConfig(entity);
        var data = MiniBoardData.GetItemData(entity.ToItemInfo())!;
        var isUnfilledCrate = data is PerishableSpawnerBoardItem && entity.CurrentCapacity <= 0;
        if (isUnfilledCrate)
            entity.CurrentCapacity = GetCrateCapacity(entity.SetID);
        var item = ObjectPool.TakeViewCopy<MiniBoardItemController>(ObjectPoolKeys.MiniBoardItemPoolKey, BoardItemsParent)!;
        // The local position is used, because world positions are wrong while the popup opens and its scale may still be 0.
        item.Node.Position = Grid.GetPosition(entity.BoardIndex)!.Cell.Node.Position;
        item.SetScale(0);
        item.Initialize(this, data, entity);
        if (ShouldReportNewItem(data))
            EventBus<AnalyticsEvents.BoardItemSpawn>.Raise(
                new(data, IsFirstOfItsKind: true, Reason: "", Handler.GetProgressForAnalytics(gainedPoints: 0))
            );
        return item;
    }

    private void ReplaceItemIfMissingInConfig(MiniBoardItemEntity entity)
    {
        var kind = MiniBoardData.GetItemOrReplacementIfMissing(entity.ToItemInfo());
        entity.SetID = kind.SetID;
        entity.Level = kind.Level;
    }

    private int GetCrateCapacity(int crateSetID)
    {
        var crateRules = Handler.SavedProgress.PerishableSpawnerEntityList.Find(crate => crate.SetID == crateSetID);
        return crateRules?.Capacity ?? 1;
    }

    /// <summary>Flies a new item to a cell. The item is saved immediately, but the player cannot use it before it lands.</summary>
    private MiniBoardItemController CreateAndFlyItemToPosition(
        MiniBoardPosition position,
        MiniBoardItemEntity entity,
        Vector2 startPosition
    )
    {
        entity.BoardIndex = position.Coordinate;
        var item = CreateItem(entity);
        PutItemAtPosition(position, item);
        item.Node.WorldPosition = startPosition;
        item.SetScale(1);
        item.Sorting.Update(moveToFront: true);
        ThrowItemToCell(item, position.Cell, () =>
        {
            FinishItemPlacement(item);
            item.ItemEffectsController.CreateMaxLevelShineIfNeeded();
            PlaceMergeRewardsWaitingForCell();
        });
        SavePlayerData();
        return item;
    }

    private static void PutItemAtPosition(MiniBoardPosition position, MiniBoardItemController item)
    {
        item.Entity.BoardIndex = position.Coordinate;
        position.Item = item;
        position.SavedPosition.Item = item.Entity;
    }

    /// <summary>Called when the player has put an item on the board or created it by a merge.</summary>
    private void OnItemCreated(MiniBoardItemController item)
    {
        var kind = item.Entity.ToItemInfo();
        var isFurniture = kind.SetID == Handler.RoomsAndItemsConfig.MainItemSetID;
        if (!isFurniture || Handler.SavedProgress.IsLastBoardCompleted)
            return;
        var isHighestLevelSoFar = Handler.TrySaveNewMaxFurnitureLevel(kind.Level);
        var completesRoom = kind.Level >= Handler.GoalFurnitureLevel;
        if (!completesRoom && !isHighestLevelSoFar)
            return;
        if (completesRoom)
            CompleteRoom(item).FireAndForget();
        else
            FlyFurnitureToShelf(item, kind.Level).FireAndForget();
        Handler.ReportMaxFurnitureLevel();
    }

    /// <summary>True for the first item of its kind in a room. Furniture is reported separately.</summary>
    private bool ShouldReportNewItem(BoardItemData boardItemData) =>
        boardItemData is not (RewardDisplayBoardItem or ImmovableBoardItem or CollectableBoardItem)
        && boardItemData.SetID != Handler.RoomsAndItemsConfig.MainItemSetID
        && Handler.SavedProgress.TryMarkItemAsReported(boardItemData.ToItemInfo());
}
