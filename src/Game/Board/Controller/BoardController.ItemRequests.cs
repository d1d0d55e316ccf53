/*
 * Answers an item's questions about its board and carries out its requests. Queries read the board
 * positions and BoardData, while drags and merges are announced on the EventBus. Parameters have
 * the base types, and where the board needs its own kind of item they are cast to ItemController,
 * so another subtype would throw an InvalidCastException.
 */
namespace RibbonRoom;

// Implements the methods with which an item changes or queries its board.
public partial class BoardController
{
    public override MergeHintControllerBase MergeHints => MergeHintController;
    public override float DefaultItemScale => BoardData.ItemDefaultScale.X;
    public override float ScaleOfItemInJelly => BoardData.ItemJellyScale.X;
    public override ItemControllerBase? SelectedItem => SelectedPosition?.Item;
    /// <summary>
    /// Measured in world units between the nodes of the first and last cells, so it follows the
    /// scale of the board on screen.
    /// </summary>
    public override float BoardDiagonalLength =>
        Vector2.Distance(GetFirstBoardPosition().Cell.Node.WorldPosition, GetLastBoardPosition().Cell.Node.WorldPosition);

    /// <summary>
    /// Null both when the board has no position at that index and when the cell is empty.
    /// </summary>
    public override ItemControllerBase? FindItemOnCell(CellControllerBase cell) => GetPosition(cell.CellEntity.BoardIndex)?.Item;

    /// <summary>
    /// Null when the board has no free cell, which callers must handle.
    /// </summary>
    public override CellControllerBase? FindNearestFreeCell(Node from) => GetFreeCellsNearestFirst(from).FirstOrDefault();

    public override BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        BoardData.GetMergeResult(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public override bool ShouldShowMaxLevelBadge(ItemControllerBase item) =>
        BoardData.IsItemAtMaxLevel(item.Entity.SetID, item.Entity.Level);

    /// <summary>
    /// The level is compared with the number of items in the set: with 8 items, level 8 is the
    /// maximum and level 7 is not. An unknown set gives null, and the comparison is then false.
    /// </summary>
    public override bool IsMaxLevel(ItemControllerBase item) => item.Entity.Level >= FindItemDataOfSameSet(item)?.Count;

    public override int GetEventLevelThatOpensBox(ItemEntityBase item) => item.UnboxLevel;

    public override Sprite? JellySprite => BoardData.LockItemBackground;

    public override string JellyBurstEffectName => BoardData.JellyDestroyParticle;

    public override float JellyOffsetY => (BoardData as BoardWeekBoardData)?.LockItemExtraOffset ?? 0;

    public override Sprite? GetBoxSprite(ItemEntityBase item) => item.UnboxLevel < 1 ? BoardData.BoxSprite : BoardData.LeveledBoxSprite;

    public override SortingLayerAndOrder GetItemSorting(int order) => new(SortingLayerManager.BoardItemLayer, order);

    /// <summary>
    /// The order matters: the target's machine selection and the event both come before
    /// ReplaceWithMergedItem, so receivers still see the two items as they were before the merge.
    /// </summary>
    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var dragged = (ItemController)item;
        var hit = (ItemController)target;
        hit.SelectNextItemWantedByMachine();
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        ReplaceWithMergedItem(dragged, hit, merged);
    }

    public override void SelectItemWithoutFrame(ItemControllerBase item) =>
        SelectPosition(((ItemController)item).GetBoardPosition(), showsSelectionFrame: false);

    public override void OnItemDragStarted(ItemControllerBase item) => EventBus<BoardEvents.ItemDragStarted>.Raise(new());

    public override void OnItemDragged(ItemControllerBase item) => EventBus<BoardEvents.ItemDragged>.Raise(new());

    /// <summary>
    /// The inventory highlight is switched off first, because a drag can end while the inventory is
    /// still highlighted.
    /// </summary>
    public override void OnItemDragStopped(ItemControllerBase item)
    {
        EventBus<BoardEvents.InventoryHighlightChanged>.Raise(new(IsHighlighted: false));
        EventBus<BoardEvents.ItemDragStopped>.Raise(new());
    }

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        ReportItemAction(ItemPointerInput.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvents.MergeAnimationStarted>.Raise(new((ItemController)item, (ItemController)target, merged));
    }
}
