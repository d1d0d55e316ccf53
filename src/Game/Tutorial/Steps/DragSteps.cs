namespace RibbonRoom;

/// <summary>Drags one given item onto another. Nothing else can be touched, so any merge ends it.</summary>
public class DragStep(Func<(ItemController? Source, ItemController? Destination)> findPair) : TutorialStepBase
{
    public override bool IsCompleted(BoardItemData? mergedItem = null) => true;

    public override void Arrange()
    {
        if (FindPair() is not ({ } source, { } destination))
            return;
        ItemController[] items = [source, .. FindDestinations(destination)];
        Tutorial.ArrangeClickableStatus(DraggableItem.InteractionStatus.ACTIVE, items);
        Tutorial.SetSortingLayersForward(items.Select(item => item.GetPosition()));
        Guide.StartHandAnimation(source, destination.Node);
        Guide.ActivateTutorialText(Config, IsLinear ? true : null);
    }

    protected virtual (ItemController? Source, ItemController? Destination) FindPair() => findPair();

    protected virtual IEnumerable<ItemController> FindDestinations(ItemController pointedAt) => [pointedAt];

    /// <summary>Once open, the step's own limits may stand in the way of a new pair until it has arranged itself anew.</summary>
    protected override bool HasTarget() =>
        FindPair() is ({ } source, { } destination) && (IsActive || Board.IsMergeAvailable(source, destination));
}

/// <summary>Frees an item from its jelly with the twin that has just come out of the spawner.</summary>
public sealed class JellyStep() : DragStep(() => default)
{
    private static readonly ItemInfo Kind = new(ItemSetIDs.MakeUp, 1);

    private ItemController? _spawned;

    private static IEnumerable<ItemController> Jellies => Board.Items.Where(item => Is(item.Data, Kind) && item.Entity.IsOnlyJelly());

    public static bool IsTwinWithoutJelly() => Find(Kind) != null && !Board.Items.Any(item => item.Entity.IsJelly && Is(item.Data, Kind));

    public void NoteSpawn(ItemController item) => _spawned = item;

    protected override (ItemController?, ItemController?) FindPair() =>
        (FindAll(Kind).Contains(_spawned) ? _spawned : Find(Kind), Jellies.FirstOrDefault());

    protected override IEnumerable<ItemController> FindDestinations(ItemController pointedAt) => Jellies;
}

/// <summary>Makes room on a full board by dragging its humblest item into the bag.</summary>
public sealed class StoringStep : TutorialStepBase
{
    private const int TasksBefore = 16;

    private static Node InventoryButton => Board.GameplayScaledCanvasView!.InventoryButton.Node;

    private static ItemController? Item =>
        Board
            .Items.Where(item =>
                item.Data is BoardItemDefault
                && !item.IsSpawnerPart()
                && !IsAwaited(item)
                && !item.Entity.IsInactiveItem()
                && !item.ItemRuntimeData.SpawnAnimating
                && !item.Data.PreventStoreToInventory(item.Entity)
            )
            .MinBy(item => item.Entity.Level);

    public override void Arrange()
    {
        if (Item is not { } item)
            return;
        Tutorial.ArrangeClickableStatus(DraggableItem.InteractionStatus.ACTIVE, item);
        Tutorial.MakeButtonsNonClickable(InventoryButton);
        Tutorial.SetSortingLayersForward([item.GetPosition()], InventoryButton);
        Guide.StartHandAnimation(item, InventoryButton);
        Guide.ActivateTutorialText(Config, below: false);
    }

    protected override bool HasTarget() =>
        Board.IsFull()
        && BoardEntity.User.Level >= 2
        && BoardEntity.BoardTask.GetTotalCompletedTaskCount() >= TasksBefore
        && !BoardEntity.Inventory.IsFull()
        && Item != null;
}
