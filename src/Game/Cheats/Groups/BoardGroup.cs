// Items on the board, in the bag and among the won ones.
public sealed partial class DPOptions
{
    /// <summary>
    /// Each text ties the options that carry it to one menu group.
    /// </summary>
    private const string ActiveTaskItem = "06-SpawnActiveTaskItem",
        Board = "08-Board",
        RewardsArea = "11 - Rewards Area";

    /// <summary>0 for all open tasks.</summary>
    [Option(ActiveTaskItem)]
    public int TaskNo { get; set; }

    /// <summary>
    /// Has to be set to 1 or more before SpawnSet, SpawnBubbleItem or SpawnItem accepts it; the
    /// initial 0 is refused.
    /// </summary>
    [Option(RewardsArea)]
    public int ItemSet { get; set; }

    /// <summary>
    /// SpawnBubbleItem and SpawnItem need at least 1 here, while SpawnSet does not read it.
    /// </summary>
    [Option(RewardsArea)]
    public int ItemLevel { get; set; }

    /// <summary>
    /// Gives the number of whole sets for SpawnSet, and of single items for SpawnItem and
    /// SpawnBubbleItem.
    /// </summary>
    [Option(RewardsArea)]
    public int SpawnItemCount { get; set; } = 1;

    /// <summary>
    /// Raises an event instead of calling the cheat; DpDebuggerController receives it and passes
    /// the number on to BoardCheats.
    /// </summary>
    [Option(ActiveTaskItem)]
    public void SpawnActiveTaskItem() => Raise(new DpDebuggerEvent.SpawnActiveTaskItem(TaskNo));

    [Option(Board)]
    public void PrintBoardData() => RecordCheats.PrintRecord();

    /// <summary>
    /// The test player is read before the event is raised, so the event carries the data itself and
    /// receivers need not load it.
    /// </summary>
    [Option(Board)]
    public void LoadLocalBoardData() => Raise(new DpDebuggerEvent.SaveDebugBoard(RecordCheats.ReadTestPlayer()));

    [Option(Board)]
    public void LoadVeskBoardData() => Raise(new DpDebuggerEvent.SaveDebugBoard(RecordCheats.ReadRemotePlayer()));

    /// <summary>
    /// Takes the route through BoardEvent, whereas ClearSelectedItem below calls BoardCheats
    /// directly.
    /// </summary>
    [Option(Board)]
    public void ClearBoard() => Raise(new BoardEvent.ClearBoard(DeleteSpawner: true));

    [Option(Board)]
    public void ClearBoardWithoutSpawners() => Raise(new BoardEvent.ClearBoard(DeleteSpawner: false));

    [Option(Board)]
    public void ClearSelectedItem() => BoardCheats.ClearSelectedItem();

    [Option(RewardsArea)]
    public void ResetRewardsArea() => PlayerCheats.ResetRewardsArea();

    [Option(RewardsArea)]
    public void SpawnAllItems() => BoardCheats.SpawnAllItems();

    [Option(RewardsArea)]
    public void SpawnAllSpawners() => BoardCheats.SpawnAllSpawners();

    [Option(RewardsArea)]
    public void SpawnAllChest() => BoardCheats.SpawnAllChest();

    [Option(RewardsArea)]
    public void SpawnSet()
    {
        // Refuses a set below 1 here; whether a higher number exists is checked in
        // BoardCheats.SpawnSet.
        if (ItemSet < 1)
            throw new CheatRefusedException("item level or set is invalid");
        BoardCheats.SpawnSet(ItemSet, SpawnItemCount);
    }

    [Option(RewardsArea)]
    public void SpawnBubbleItem()
    {
        if (ItemLevel < 1 || ItemSet < 1)
            throw new CheatRefusedException("bubble item level or set is invalid");
        // The false flag makes the receiver use the set and level given here. One event is raised
        // for each bubble.
        Repeat(SpawnItemCount, () => Raise(new DpDebuggerEvent.SpawnBubbleItem(false, ItemSet, ItemLevel)));
    }

    [Option(RewardsArea)]
    public void SpawnItem()
    {
        if (ItemLevel < 1 || ItemSet < 1)
            throw new CheatRefusedException("item level or set is invalid");
        // Only the set ID is taken from AsHeld; the level is passed on as entered. The receiver
        // builds a new ItemInfo from the two numbers.
        Repeat(SpawnItemCount, () => Raise(new DpDebuggerEvent.SpawnItem(new ItemInfo(ItemSet, ItemLevel).AsHeld().SetID, ItemLevel)));
    }

    /// <summary>
    /// With the flag set to true, the receiver does not read the set and level, so the zeros have
    /// no effect.
    /// </summary>
    [Option("18 - BubbleLogic")]
    public void SpawnBubbleItemWithLogic() => Raise(new DpDebuggerEvent.SpawnBubbleItem(true, 0, 0));

    [Option("61 - Inventory")]
    public void ResetInventory() => BoardCheats.EmptyBag();
}

public static partial class DpDebuggerEvent
{
    public record struct SpawnItem(int SetID, int Level) : IEvent;

    public record struct SpawnActiveTaskItem(int TaskNo) : IEvent;

    /// <summary>
    /// UseBubbleBoardTaskLogic decides whether SetID and Level matter: they are read only when it
    /// is false.
    /// </summary>
    public record struct SpawnBubbleItem(bool UseBubbleBoardTaskLogic, int SetID, int Level) : IEvent;

    /// <summary>
    /// Carries no data, because it concerns the spawners of the whole board rather than a chosen
    /// one.
    /// </summary>
    public record struct SetSpawnerCapacityToOne : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.SpawnItem>,
        IEventReceiver<DpDebuggerEvent.SpawnActiveTaskItem>,
        IEventReceiver<DpDebuggerEvent.SpawnBubbleItem>,
        IEventReceiver<DpDebuggerEvent.SetSpawnerCapacityToOne>
{
    /// <summary>
    /// Uses SpawnExactItem, so the set ID from the event is kept as it is, and an unknown item is
    /// refused there.
    /// </summary>
    public void OnEvent(DpDebuggerEvent.SpawnItem e) => BoardCheats.SpawnExactItem(new(e.SetID, e.Level));

    public void OnEvent(DpDebuggerEvent.SpawnActiveTaskItem e) => BoardCheats.SpawnActiveTaskItem(e.TaskNo);

    public void OnEvent(DpDebuggerEvent.SpawnBubbleItem e)
    {
        // The task logic picks a random open task's goal and makes a bubble one level below it.
        // Otherwise the event's own set and level are used.
        if (e.UseBubbleBoardTaskLogic)
            BoardCheats.SpawnBubbleForTask();
        else
            BoardCheats.SpawnBubbleItem(e.SetID, e.Level);
    }

    /// <summary>
    /// Spawners that are already without capacity stay empty, because DrainSpawners skips them.
    /// </summary>
    public void OnEvent(DpDebuggerEvent.SetSpawnerCapacityToOne e) => BoardCheats.DrainSpawners();
}
