namespace RibbonRoom;

// Implements the methods that items call on their board. Some of them also raise an event for other classes.
public partial class BoardController
{
    public override MergeHintControllerBase MergeHints => MergeHintController;
    public override float ItemDefaultScale => BoardData.ItemDefaultScale.X;
    public override float ScaleOfItemInJelly => BoardData.ItemJellyScale.X;
    public override ItemControllerBase? SelectedItem => SelectedPosition?.Item;
    public override float BoardDiagonalLength =>
        Vector2.Distance(GetFirstPosition().Cell.Node.WorldPosition, GetLastPosition().Cell.Node.WorldPosition);

    public override ItemControllerBase? FindItemOnCell(CellControllerBase cell) => GetPosition(cell.CellEntity.BoardIndex)?.Item;

    public override CellControllerBase? FindNearestFreeCell(Node from) => GetFreeCellsByDistance(from).FirstOrDefault();

    public override BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        BoardData.GetMergedItemData(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public override bool HasMaxLevelBadge(ItemControllerBase item) => BoardData.IsItemMaxLevel(item.Entity.SetID, item.Entity.Level);

    public override bool IsMaxLevel(ItemControllerBase item) => item.Entity.Level >= FindItemsOfSameSet(item)?.Count;

    public override int GetShownBoxLevel(ItemEntityBase item) => item.UnboxLevel;

    public override Sprite? JellySprite => BoardData.LockItemBackground;

    public override string JellyBurstEffectName => BoardData.JellyDestroyParticle;

    public override float JellyOffsetY => (BoardData as BoardWeekBoardData)?.LockItemExtraOffset ?? 0;

    public override Sprite? GetBoxSprite(ItemEntityBase item) => item.UnboxLevel < 1 ? BoardData.BoxSprite : BoardData.LeveledBoxSprite;

    public override SortingData GetItemSorting(int order) => new(SortingLayerManager.BoardItem, order);

    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var dragged = (ItemController)item;
        var hit = (ItemController)target;
        hit.SelectNextWantedItem();
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        ReplaceWithMergedItem(dragged, hit, merged);
    }

    public override void SelectDraggedItem(ItemControllerBase item) => Select(((ItemController)item).GetBoardPosition(), showsFrame: false);

    public override void OnDragStarted(ItemControllerBase item) => EventBus<BoardEvents.ItemDragStarted>.Raise(new());

    public override void OnDragging(ItemControllerBase item) => EventBus<BoardEvents.ItemDragged>.Raise(new());

    public override void OnDragStopped(ItemControllerBase item)
    {
        EventBus<BoardEvents.InventoryHighlightChanged>.Raise(new(IsHighlighted: false));
        EventBus<BoardEvents.ItemDragStopped>.Raise(new());
    }

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        ReportAction(DraggableItem.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvents.MergeStarted>.Raise(new((ItemController)item, (ItemController)target, merged));
    }
}
