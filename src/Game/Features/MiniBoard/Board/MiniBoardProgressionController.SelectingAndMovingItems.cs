/*
 * Handles selecting, dragging and tapping items on the board. A move or swap changes the save
 * first, through ApplyRoomChange, and only then does GlideItemToItsCell send each view to the cell
 * that its entity's BoardIndex now names. A drop that is not allowed leaves the save alone and
 * glides the item back the same way. SelectedPosition holds the selection, and a glide may update
 * it on landing.
 */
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
        // Becomes null, so nothing is selected, if the grid has no position for the index.
        SelectedPosition = Grid.GetPosition(item.Entity.BoardIndex);
    }

    public override void MoveItem(ItemControllerBase item, CellControllerBase cell)
    {
        var target = Grid.GetPosition(cell.CellEntity.BoardIndex);
        // A cell outside the grid makes target null, which also counts as not free.
        if (AreItemMovesBlocked || target?.SavedPosition.IsFree() != true)
        {
            ReturnItemToCell(item);
            return;
        }
        // Looked up before the save changes, because afterwards the item's BoardIndex names the
        // target cell.
        var from = Grid.GetPosition(item.Entity.BoardIndex)!;
        ApplyRoomChange(
            room => room.MoveItem(from.SavedPosition, target.SavedPosition),
            _ =>
            {
                from.Item = null;
                GlideItemToItsCell((MiniBoardItemController)item, ItemMoveAnimation, shouldSelect: true);
            }
        );
    }

    public override void SwapItems(ItemControllerBase item, ItemControllerBase other)
    {
        if (AreItemMovesBlocked)
        {
            ReturnItemToCell(item);
            return;
        }
        other.Animations.FinishAll();
        var from = Grid.GetPosition(item.Entity.BoardIndex)!;
        var to = Grid.GetPosition(other.Entity.BoardIndex)!;
        ApplyRoomChange(
            room => room.SwapItems(from.SavedPosition, to.SavedPosition),
            _ =>
            {
                // Must come before the glides. With item on A and other on B, the first glide
                // stores other in A and the second stores item in B; clearing A later would lose
                // other.
                from.Item = null;
                GlideItemToItsCell((MiniBoardItemController)other, ItemSwapAnimation, shouldSelect: false);
                GlideItemToItsCell((MiniBoardItemController)item, ItemSwapAnimation, shouldSelect: true);
            }
        );
    }

    public override void ReturnItemToCell(ItemControllerBase item)
    {
        if (!item.IsOnBoard)
            return;
        item.Animations.FinishPlacement();
        item.Animations.LowerAfterDrop();
        GlideItemToItsCell((MiniBoardItemController)item, ItemReturnAnimation, shouldSelect: true);
    }

    /// <summary>Collects a currency, opens a present, or takes an item out of a crate.</summary>
    public void CollectOrOpenItem(MiniBoardItemController item)
    {
        // Taps are ignored while the item is away from its cell or its locks forbid merging.
        if (AreItemMovesBlocked || item.Locks is { IsAwayFromCell: true } or { CanMerge: false })
            return;
        HintManager.OnBoardTouched();
        var position = Grid.GetPosition(item.Entity.BoardIndex)!;
        // The first matching kind wins, so a currency is collected even if its entity also has a
        // main reward. An item of no listed kind only notifies the hints.
        if (item.Data is CollectableBoardItem currency)
            CollectCurrency(position, currency);
        else if (item.Entity.GameMainReward != null)
            OpenPresent(position);
        else if (item.Data is PerishableSpawnerBoardItem)
            TakeItemFromCrate(position);
    }

    public override void OnItemDragStarted(ItemControllerBase item) => HintManager.OnBoardTouched(isDragging: true);

    public override void OnItemDragged(ItemControllerBase item) { }

    public override void OnItemDragStopped(ItemControllerBase item) => HintManager.OnBoardTouched();

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target) => HintManager.OnBoardTouched();

    /// <summary>Glides an item to its saved cell.</summary>
    private void GlideItemToItsCell(MiniBoardItemController item, DoMove animation, bool shouldSelect)
    {
        var position = Grid.GetPosition(item.Entity.BoardIndex)!;
        // Set at the start of the glide, not on landing, so FindItemOnCell already finds the item
        // here.
        position.Item = item;
        item.Locks.LeaveCell();
        item.ItemRuntimeData.CellWorldPosition = position.Cell.Node.WorldPosition;
        item.Sorting.Update(moveToFront: true);
        GlideItemToCell(item, animation, () =>
        {
            FinishItemPlacement(item);
            // Checked on landing, because the player may have begun dragging the selected item
            // during the glide, and that selection must stay.
            var isPlayerDraggingItem = SelectedItem?.Locks.IsDragged == true;
            if (shouldSelect && !isPlayerDraggingItem)
                SelectItem(item);
        });
    }
}
