/*
 * Answers what items ask of their board and carries out what they request. Looks and sizes come
 * from BoardData and so depend on the board, while cells and the selection come from the
 * controller's positions. Merge and OnMergeStarted cast the base types to ItemController, so other
 * item types would fail there. The drag methods only raise events.
 */
namespace RibbonRoom;

// The board as its items know it. What others listen to as well is an event.
public partial class BoardController
{
    public override MergeHintControllerBase Hints => MergeHintController;
    public override float ItemDefaultScale => BoardData.ItemDefaultScale.X;
    public override float ItemJellyScale => BoardData.ItemJellyScale.X;
    /// <summary>
    /// Null both when no position is selected and when the selected cell is empty.
    /// </summary>
    public override ItemControllerBase? SelectedItem => SelectedPosition?.Item;
    /// <summary>
    /// Measured in world space on each read, so it follows the current size of the board on screen.
    /// </summary>
    public override float Diagonal =>
        Vector2.Distance(GetFirstPosition().Cell.Node.WorldPosition, GetLastPosition().Cell.Node.WorldPosition);

    public override ItemControllerBase? ItemOn(CellControllerBase cell) => GetPosition(cell.CellEntity.BoardIndex)?.Item;

    /// <summary>
    /// Takes the first cell that FreeCellsNear yields and relies on its order; null if there is
    /// none.
    /// </summary>
    public override CellControllerBase? NearestFreeCell(Node from) => FreeCellsNear(from).FirstOrDefault();

    public override BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        BoardData.GetMergedItemData(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public override bool IsTopLevel(ItemControllerBase item) => BoardData.IsItemMaxLevel(item.Entity.SetID, item.Entity.Level);

    /// <summary>
    /// In a set of 8 items, level 8 is the last and level 7 is not. If no set is found, the
    /// comparison with null is false, so the item does not count as last.
    /// </summary>
    public override bool IsLastLevel(ItemControllerBase item) => item.Entity.Level >= GetBoardItemSetItems(item)?.Count;

    public override int ShownBoxLevel(ItemEntityBase item) => item.UnboxLevel;

    public override Sprite? Jelly => BoardData.LockItemBackground;

    public override string JellyBurst => BoardData.JellyDestroyParticle;

    /// <summary>
    /// Zero for board data of other types than BoardWeekBoardData.
    /// </summary>
    public override float JellyOffset => (BoardData as BoardWeekBoardData)?.LockItemExtraOffset ?? 0;

    /// <summary>
    /// An unbox level of 0 gets the plain box, 1 and above the leveled one.
    /// </summary>
    public override Sprite? BoxOf(ItemEntityBase item) => item.UnboxLevel < 1 ? BoardData.BoxSprite : BoardData.LeveledBoxSprite;

    public override SortingData ItemSorting(int order) => new(SortingLayerManager.BoardItem, order);

    public override void Merge(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var (dragged, hit) = ((ItemController)item, (ItemController)target);
        // The goal and the event come before MergeItems, while the target is still the item that
        // was hit.
        hit.AdvanceProgressiveGoal();
        EventBus<BoardEvent.Merge>.Raise(new(dragged, hit, merged));
        MergeItems(dragged, hit, merged);
    }

    public override void TakeSelection(ItemControllerBase item) => Select(((ItemController)item).GetPosition(), showsFrame: false);

    public override void OnDragStarted(ItemControllerBase item) => EventBus<BoardEvent.ItemDragStarted>.Raise(new());

    public override void OnDragging(ItemControllerBase item) => EventBus<BoardEvent.ItemDragging>.Raise(new());

    public override void OnDragStopped(ItemControllerBase item)
    {
        EventBus<BoardEvent.InventoryParticleActive>.Raise(new(IsActive: false));
        EventBus<BoardEvent.ItemDragStopped>.Raise(new());
    }

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        ReportAction(DraggableItem.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvent.MergeStart>.Raise(new((ItemController)item, (ItemController)target, merged));
    }
}
