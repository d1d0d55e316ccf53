namespace RibbonRoom;

public sealed partial class MiniBoardProgressionController
{
    public void SelectItem(MiniBoardItemController item)
    {
        HintManager.OnBoardTouched();
        var position = Grid.GetPosition(item.Entity.BoardIndex)!;
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = position;
        if (item.CanPlayClickAnimation())
            position.Cell.SelectWithAnimation();
        else
            position.Cell.Select();
    }

    public void DeselectItem()
    {
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = null;
    }

    public override void SelectItemWithoutFrame(ItemControllerBase item)
    {
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = Grid.GetPosition(item.Entity.BoardIndex);
    }

    public override void MoveItem(ItemControllerBase item, CellControllerBase cell)
    {
        if (AreItemMovesBlocked || Grid.GetPosition(cell.CellEntity.BoardIndex) is not { IsFree: true } target)
        {
            ReturnItemToCell(item);
            return;
        }
        var movedItem = (MiniBoardItemController)item;
        ChangeRoomOrRestore(() =>
        {
            RemoveItemFromPosition(movedItem);
            PutItemAtPosition(target, movedItem);
            SavePlayerData();
        });
        GlideItemAndFinishPlacement(movedItem, ItemMoveAnimation, shouldSelect: true);
        PlaceMergeRewardsWaitingForCell();
    }

    /// <summary>Swaps two neighbors. If the dragged item comes from further away, the other item moves to the nearest free cell.</summary>
    public override void SwapItems(ItemControllerBase item, ItemControllerBase other)
    {
        if (AreItemMovesBlocked)
        {
            ReturnItemToCell(item);
            return;
        }
        var draggedItem = (MiniBoardItemController)item;
        var displacedItem = (MiniBoardItemController)other;
        displacedItem.Animations.FinishAll();
        var from = Grid.GetPosition(draggedItem.Entity.BoardIndex)!;
        var to = Grid.GetPosition(displacedItem.Entity.BoardIndex)!;
        ChangeRoomOrRestore(() =>
        {
            RemoveItemFromPosition(draggedItem);
            var positionForDisplacedItem = FindFreePositionForDisplacedItem(from, to);
            RemoveItemFromPosition(displacedItem);
            PutItemAtPosition(positionForDisplacedItem, displacedItem);
            PutItemAtPosition(to, draggedItem);
            SavePlayerData();
        });
        GlideItemAndFinishPlacement(displacedItem, ItemSwapAnimation, shouldSelect: false);
        GlideItemAndFinishPlacement(draggedItem, ItemSwapAnimation, shouldSelect: true);
    }

    /// <summary>Returns the dragged item's old cell if the two cells are neighbors, otherwise the nearest free cell.</summary>
    private MiniBoardPosition FindFreePositionForDisplacedItem(MiniBoardPosition from, MiniBoardPosition to)
    {
        var areNeighbors = Coordinate.Distance(from.Coordinate, to.Coordinate) <= 1;
        return areNeighbors ? from : Grid.GetFreePositionsNear(to.Coordinate)[0];
    }

    public override void ReturnItemToCell(ItemControllerBase item)
    {
        if (!item.IsOnBoard)
            return;
        item.Animations.FinishPlacement();
        item.Animations.LowerAfterDrop();
        GlideItemAndFinishPlacement((MiniBoardItemController)item, ItemReturnAnimation, shouldSelect: true);
    }

    /// <summary>Collects a currency, opens a present, or takes an item out of a crate.</summary>
    public void CollectOrOpenItem(MiniBoardItemController item)
    {
        if (AreItemMovesBlocked || item.Locks is { IsAwayFromCell: true } or { CanMerge: false })
            return;
        HintManager.OnBoardTouched();
        if (item.Data is CollectableBoardItem currency)
            ChangeRoomOrRestore(() => CollectCurrencyItem(item, currency));
        else if (item.Entity.GameMainReward is { } present)
            ChangeRoomOrRestore(() => OpenPresent(item, present));
        else if (item.Data is PerishableSpawnerBoardItem)
            ChangeRoomOrRestore(() => SpawnItemFromCrate(item));
    }

    public override void OnItemDragStarted(ItemControllerBase item) => HintManager.OnBoardTouched(isDragging: true);

    public override void OnItemDragged(ItemControllerBase item) { }

    public override void OnItemDragStopped(ItemControllerBase item) => HintManager.OnBoardTouched();

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged) =>
        HintManager.OnBoardTouched();

    private void RemoveItemFromPosition(MiniBoardItemController item)
    {
        var position = Grid.GetPosition(item.Entity.BoardIndex)!;
        position.Item = null;
        position.SavedPosition.Item = null;
    }

    private void GlideItemAndFinishPlacement(MiniBoardItemController item, DoMove animation, bool shouldSelect)
    {
        item.Locks.LeaveCell();
        item.ItemRuntimeData.CellWorldPosition = item.GetCell().Node.WorldPosition;
        item.Sorting.Update(moveToFront: true);
        GlideItemToCell(item, animation, () =>
        {
            FinishItemPlacement(item);
            var isPlayerDraggingItem = SelectedItem?.Locks.IsDragged == true;
            if (shouldSelect && !isPlayerDraggingItem)
                SelectItem(item);
        });
    }
}
