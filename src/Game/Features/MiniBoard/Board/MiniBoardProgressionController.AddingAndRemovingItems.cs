namespace RibbonRoom;

public sealed partial class MiniBoardProgressionController
{
    /// <summary>Throws an item of the reward bubble onto a random free cell.</summary>
    public void PlaceItemFromRewardBubble(MiniBoardRewardEntity reward, Node startNode) =>
        ApplyRoomChange(
            room => room.PlaceItemFromRewardBubble(reward),
            change => FlyNewItemToCell(change.ItemFromPlayerAction!, startNode.WorldPosition)
        );

    /// <summary>Removes all items except those that are fixed to the board, such as a door.</summary>
    public void RemoveAllExceptFixedItems()
    {
        foreach (var position in Grid.Positions.Where(position => position.Item is { Data: not ImmovableBoardItem }))
        {
            RemoveItemView(position);
            position.SavedPosition.Item = null;
        }
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Changes the saved room completely or not at all, and then shows the change. If <paramref name="change"/> or <paramref name="show"/>
    /// throws, the board is shown again from the save.
    /// </summary>
    /// <param name="show">Shows the change, except for new items that fly from another cell.</param>
    private void ApplyRoomChange(Func<SavedMiniBoard, MiniBoardChange> change, Action<MiniBoardChange>? show = null)
    {
        try
        {
            var (result, progress) = CurrentGame.ChangeSaveOrRestore(() =>
            {
                var changed = Handler.ApplyRoomChange(change);
                // If the room is completed, nothing may update the reward bubble from now on, because the save already contains the items
                // for the next room.
                AreItemMovesBlocked = changed.Progress is { CompletedRoom: not null };
                return changed;
            });
            show?.Invoke(result);
            foreach (var (item, origin) in result.NewItems)
                if (Grid.GetPosition(item.BoardIndex)!.Item == null)
                    FlyNewItemToCell(item, Grid.GetPosition(origin)!.Cell.Node.WorldPosition);
            if (progress != null)
                ProgressAnimations.ShowProgress(Grid.GetPosition(result.ItemFromPlayerAction!.BoardIndex)!.Item!, progress);
        }
        catch
        {
            Log.RunAndLogErrors(ProgressAnimations.ShowSavedProgress);
            throw;
        }
    }

    /// <summary>Flies a new item to its cell. The player cannot use it before it lands.</summary>
    private void FlyNewItemToCell(MiniBoardItemEntity entity, Vector2 startPosition)
    {
        var position = Grid.GetPosition(entity.BoardIndex)!;
        var item = CreateItemView(position);
        item.Node.WorldPosition = startPosition;
        item.SetScale(1);
        item.Sorting.Update(moveToFront: true);
        ThrowItemToCell(item, position.Cell, () =>
        {
            FinishItemPlacement(item);
            item.ItemEffectsController.CreateMaxLevelShineIfNeeded();
            PlaceWaitingRewards();
        });
    }

    private void PlaceWaitingRewards()
    {
        if (!AreItemMovesBlocked && Handler.SavedProgress.MergedRewardsQueue.Count > 0)
            ApplyRoomChange(room => new(room.PlaceWaitingRewards()));
    }

    private MiniBoardItemController CreateItemView(MiniBoardPosition position)
    {
        var entity = position.SavedPosition.Item!;
        var item = ObjectPool.TakeViewCopy<MiniBoardItemController>(ObjectPoolKeys.MiniBoardItemPoolKey, BoardItemsParent)!;
        // The local position is used, because world positions are wrong while the popup opens and its scale may still be 0.
        item.Node.Position = position.Cell.Node.Position;
        item.SetScale(0);
        item.Initialize(this, MiniBoardData.GetItemData(entity.ToItemInfo())!, entity);
        position.Item = item;
        return item;
    }

    private void RemoveItemView(MiniBoardPosition position)
    {
        if (SelectedPosition == position)
            DeselectItem();
        var item = position.Item!;
        position.Item = null;
        item.DestroyItem();
    }
}
