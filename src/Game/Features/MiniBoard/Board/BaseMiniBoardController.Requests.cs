namespace RibbonRoom;

// What the items ask for.
public partial class BaseMiniBoardController
{
    public void Select(MiniBoardItemController item)
    {
        HintManager.OnTouched();
        var position = GetPosition(item.Entity.BoardIndex)!;
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = position;
        if (item.CanClickAnimation())
            position.Cell.SelectWithAnimation();
        else
            position.Cell.Select();
    }

    public void ClearSelectedPosition()
    {
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = null;
    }

    public override void TakeSelection(ItemControllerBase item)
    {
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = GetPosition(item.Entity.BoardIndex);
    }

    public override void Move(ItemControllerBase item, CellControllerBase cell)
    {
        if (IsFrozen || GetPosition(cell.CellEntity.BoardIndex) is not { IsFree: true } target)
        {
            Revert(item);
            return;
        }
        var moved = (MiniBoardItemController)item;
        Clear(moved);
        Put(target, moved);
        Save();
        GlideTo(moved, MiscMovePlacementAnim, select: true);
        PlaceWaitingRewards();
    }

    /// <summary>Neighbours change places; from further away the displaced item steps aside to the nearest free cell.</summary>
    public override void Swap(ItemControllerBase item, ItemControllerBase other)
    {
        if (IsFrozen)
        {
            Revert(item);
            return;
        }
        var (source, target) = ((MiniBoardItemController)item, (MiniBoardItemController)other);
        target.Settle();
        var (from, to) = (GetPosition(source.Entity.BoardIndex)!, GetPosition(target.Entity.BoardIndex)!);
        Clear(source);
        var aside = Coordinate.Distance(from.Index, to.Index) <= 1 ? from : FreeNear(to.Index)[0];
        Clear(target);
        Put(aside, target);
        Put(to, source);
        Save();
        GlideTo(target, MiscSwapPlacementAnim, select: false);
        GlideTo(source, MiscSwapPlacementAnim, select: true);
    }

    public override void Revert(ItemControllerBase item)
    {
        if (!item.IsOnBoard)
            return;
        item.EndArrival();
        item.ScaleDownWithAnimation();
        GlideTo((MiniBoardItemController)item, MiscRevertPlacementAnim, select: true);
    }

    /// <summary>A second tap collects a currency, opens a present, or takes something out of a crate.</summary>
    public void UseSelected(MiniBoardItemController item)
    {
        if (IsFrozen || item.ItemRuntimeData is { SpawnLock: true } or { MergeTargetLock: true })
            return;
        HintManager.OnTouched();
        if (item.Data is BoardItemCollectable currency)
            Collect(item, currency);
        else if (item.Entity.GameMainReward is { } present)
            Open(item, present);
        else if (item.Data is BoardItemPerishableSpawner)
            TakeOutOf(item);
    }

    public override void OnDragStarted(ItemControllerBase item) => HintManager.OnTouched(isDragging: true);

    public override void OnDragging(ItemControllerBase item) { }

    public override void OnDragStopped(ItemControllerBase item) => HintManager.OnTouched();

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged) =>
        HintManager.OnTouched();

    private void Clear(MiniBoardItemController item)
    {
        var position = GetPosition(item.Entity.BoardIndex)!;
        (position.Item, position.Saved.Item) = (null, null);
    }

    private void GlideTo(MiniBoardItemController item, DoMove step, bool select)
    {
        item.ItemRuntimeData.SpawnLock = true;
        item.ItemRuntimeData.PreviousPosition = item.GetCell().Node.WorldPosition;
        item.ArrangeSorting(moveToFront: true);
        Glide(item, step, () =>
        {
            FreeToPlay(item);
            if (select && SelectedItem?.ItemRuntimeData.DragLock != true)
                Select(item);
        });
    }
}
