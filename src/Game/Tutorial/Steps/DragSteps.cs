namespace RibbonRoom;

/// <summary>The player drags one given item onto another. Nothing else can be touched, so any merge completes the step.</summary>
public class DragStep(Func<(ItemController? Source, ItemController? Destination)> findPair) : TutorialStepBase
{
    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => true;

    public override void ShowGuide()
    {
        if (FindSourceAndDestination() is not ({ } source, { } destination))
            return;
        ItemController[] items = [source, .. FindAllDestinations(destination)];
        Tutorial.RestrictInputToItems(DraggableItem.InteractionStatus.ACTIVE, items);
        Tutorial.HighlightAboveDimBackground(items.Select(item => item.GetBoardPosition()));
        Guide.ShowDragGesture(source, destination.Node);
        Guide.ShowText(Config, IsIntroStep ? true : null);
    }

    protected virtual (ItemController? Source, ItemController? Destination) FindSourceAndDestination() => findPair();

    protected virtual IEnumerable<ItemController> FindAllDestinations(ItemController mainDestination) => [mainDestination];

    /// <summary>
    /// While the step is active, its own restrictions may forbid the merge until the guide is drawn again. So the merge is only checked
    /// before the step opens.
    /// </summary>
    protected override bool HasTarget() =>
        FindSourceAndDestination() is ({ } source, { } destination) && (IsActive || Board.CanMergeOrCharge(source, destination));
}

/// <summary>The player frees an item from its jelly with an equal item, which has just come out of the spawner.</summary>
public sealed class JellyStep() : DragStep(() => default)
{
    private static readonly ItemInfo TutorialItem = new(ItemSetIDs.MakeUp, 1);

    private ItemController? _lastSpawnedItem;

    private static IEnumerable<ItemController> ItemsInJelly =>
        Board.Items.Where(item => IsItemOfKind(item.Data, TutorialItem) && item.Entity.IsJellyWithoutBox());

    public static bool IsJellyAlreadyRemoved() =>
        FindUsableItem(TutorialItem) != null && !Board.Items.Any(item => item.Entity.IsJelly && IsItemOfKind(item.Data, TutorialItem));

    public void OnItemSpawned(ItemController item) => _lastSpawnedItem = item;

    protected override (ItemController?, ItemController?) FindSourceAndDestination()
    {
        var canUseLastSpawnedItem = FindUsableItems(TutorialItem).Contains(_lastSpawnedItem);
        var source = canUseLastSpawnedItem ? _lastSpawnedItem : FindUsableItem(TutorialItem);
        return (source, ItemsInJelly.FirstOrDefault());
    }

    protected override IEnumerable<ItemController> FindAllDestinations(ItemController mainDestination) => ItemsInJelly;
}

/// <summary>The player makes room on a full board by dragging the item with the lowest level into the inventory.</summary>
public sealed class StoreItemStep : TutorialStepBase
{
    private const int MinCompletedTasks = 16;

    private static Node InventoryButton => Board.BoardScreenView!.InventoryButton.Node;

    private static ItemController? ItemToStore =>
        Board
            .Items.Where(item =>
                item.Data is BoardItemPlain
                && !item.IsSpawnerPart()
                && !IsNeededByTaskOrMachine(item)
                && !item.Entity.IsInJellyBubbleOrBox()
                && !item.ItemRuntimeData.IsFlyingToCell
                && !item.Data.PreventsStoringInInventory(item.Entity)
            )
            .MinBy(item => item.Entity.Level);

    public override void ShowGuide()
    {
        if (ItemToStore is not { } item)
            return;
        Tutorial.RestrictInputToItems(DraggableItem.InteractionStatus.ACTIVE, item);
        Tutorial.DisableButtons(InventoryButton);
        Tutorial.HighlightAboveDimBackground([item.GetBoardPosition()], InventoryButton);
        Guide.ShowDragGesture(item, InventoryButton);
        Guide.ShowText(Config, prefersBelow: false);
    }

    protected override bool HasTarget() =>
        Board.IsFull()
        && BoardEntity.User.Level >= 2
        && BoardEntity.BoardTask.GetTotalCompletedTaskCount() >= MinCompletedTasks
        && !BoardEntity.Inventory.IsFull()
        && ItemToStore != null;
}
