/*
 * Teaches by dragging: one item onto another, a free item onto its equal in jelly, or an item into
 * the inventory. The base step asks for a source and a main destination, limits input to the items
 * involved and shows the gesture between the two. The jelly step overrides both lookups, so the
 * pair function it hands to the base is never used. The inventory step stands apart because its
 * destination is a button, and it picks its item from the board by itself.
 */
namespace RibbonRoom;

/// <summary>The player drags one given item onto another. Nothing else can be touched, so any merge completes the step.</summary>
public class DragItemTutorialStep(Func<(ItemController? Source, ItemController? Destination)> findPair) : TutorialStepBase
{
    public override bool CanDropWithoutMerge => false;

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => true;

    public override void ShowInstructions()
    {
        // Does nothing unless both ends exist, since the pair is looked up again here and may have
        // gone since the step opened.
        if (FindSourceAndDestination() is not ({ } source, { } destination))
            return;
        // The gesture shows only the main destination, but every destination found is highlighted
        // and open to input.
        ItemController[] items = [source, .. FindAllDestinations(destination)];
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Drag, items);
        Highlights.Add(items.Select(item => item.GetBoardPosition()));
        Overlay.ShowDragGesture(source, destination.Node);
        Overlay.ShowText(Config, IsIntroStep ? true : null);
    }

    protected virtual (ItemController? Source, ItemController? Destination) FindSourceAndDestination() => findPair();

    protected virtual IEnumerable<ItemController> FindAllDestinations(ItemController mainDestination) => [mainDestination];

    /// <summary>
    /// The merge is only checked before the step opens, because the step's own input restrictions may forbid it afterwards.
    /// </summary>
    protected override bool HasTargetOnScreen() =>
        FindSourceAndDestination() is ({ } source, { } destination) && (IsActive || source.Drag.CanMergeIntoOrCharge(destination));
}

/// <summary>The player frees an item from its jelly with an equal item from the spawner.</summary>
public sealed class JellyTutorialStep() : DragItemTutorialStep(() => default)
{
    private static readonly ItemInfo ItemToFreeFromJelly = new(ItemSetIDs.MakeUp, 1);

    private ItemController? _lastSpawnedItem;

    public override bool CanDropWithoutMerge => true;

    public override int MaxTutorialItemCount => 9;

    private static IEnumerable<ItemController> ItemsInJelly =>
        Board.Items.Where(item => IsItemOfKind(item.Data, ItemToFreeFromJelly) && item.Entity.IsInJellyButNotInBox());

    /// <summary>
    /// Needs both a usable copy and no copy left in jelly, so a board without this item gives
    /// false.
    /// </summary>
    public static bool IsJellyAlreadyRemoved() =>
        FindUsableItem(ItemToFreeFromJelly) != null
        && !Board.Items.Any(item => item.Entity.IsJelly && IsItemOfKind(item.Data, ItemToFreeFromJelly));

    public void OnItemSpawned(ItemController item) => _lastSpawnedItem = item;

    protected override (ItemController?, ItemController?) FindSourceAndDestination()
    {
        // The remembered item may have been merged or moved since it was spawned, so it serves as
        // source only while it is still among the usable ones. Otherwise, or if nothing was
        // spawned yet, any usable copy does.
        var canUseLastSpawnedItem = FindUsableItems(ItemToFreeFromJelly).Contains(_lastSpawnedItem);
        var source = canUseLastSpawnedItem ? _lastSpawnedItem : FindUsableItem(ItemToFreeFromJelly);
        return (source, ItemsInJelly.FirstOrDefault());
    }

    /// <summary>
    /// The player may free any of the jelly items, not just the first one that the hand points at.
    /// </summary>
    protected override IEnumerable<ItemController> FindAllDestinations(ItemController mainDestination) => ItemsInJelly;
}

/// <summary>The player makes room on a full board by dragging the item with the lowest level into the inventory.</summary>
public sealed class InventoryTutorialStep : TutorialStepBase
{
    /// <summary>
    /// Inclusive: 15 completed tasks are too few, 16 are enough.
    /// </summary>
    private const int MinCompletedTasksBeforeStep = 16;

    public override bool CanSellItems => false;

    private static Node InventoryButton => BoardSceneController.Instance!.BoardScreenView.InventoryButton.Node;

    /// <summary>
    /// Leaves out whatever the player would miss or could not drag away, such as spawner parts,
    /// needed items and items still flying to their cell. Of the rest the lowest level wins, so
    /// level 1 goes before level 4; null if nothing remains.
    /// </summary>
    private static ItemController? ItemToMoveToInventory =>
        Board
            .Items.Where(item =>
                item.Data is PlainBoardItem
                && !item.Data.BelongsToSpawnerItemSet()
                && !IsNeededByTaskOrMachine(item)
                && !item.Entity.IsInJellyOrBubbleOrBox()
                && !item.Locks.IsFlyingToCell
                && !item.Data.PreventsStoringInInventory(item.Entity)
            )
            .MinBy(item => item.Entity.Level);

    public override void ShowInstructions()
    {
        if (ItemToMoveToInventory is not { } item)
            return;
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Drag, item);
        // The button serves only as the place to drop the item here, so it is highlighted but
        // cannot be pressed.
        InputRestrictions.DisableButtons(InventoryButton);
        Highlights.Add([item.GetBoardPosition()], InventoryButton);
        Overlay.ShowDragGesture(item, InventoryButton);
        Overlay.ShowText(Config, prefersTextBelowTarget: false);
    }

    /// <summary>
    /// The board must be full and the inventory must not be, or there would be no need or no room
    /// for the move. The search for an item comes last and runs only when all other conditions
    /// hold.
    /// </summary>
    protected override bool HasTargetOnScreen() =>
        Board.Grid.IsFull()
        && PlayerSave.User.Level >= 2
        && PlayerSave.BoardTask.GetCompletedTaskCountOfAllTypes() >= MinCompletedTasksBeforeStep
        && !PlayerSave.Inventory.IsFull()
        && ItemToMoveToInventory != null;
}
