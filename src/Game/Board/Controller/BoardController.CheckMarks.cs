/*
 * Recomputes the check marks of the items on the board whenever its items change or a level-up
 * starts or ends. Marks for tasks come from the active saved tasks, and marks for machines from
 * one search that pairs machines with plain items. The field _isLevelUpInProgress is shared with
 * the highlighting of deliverable items, so both disappear and return together.
 */
namespace RibbonRoom;

// Shows check marks on items that a task or a machine on the board requires. The marks are hidden during a level-up.
public partial class BoardController
    : IEventReceiver<PlayerDataEvents.BoardItemsChanged>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpStarted>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>
{
    private bool _isLevelUpInProgress;

    public void OnEvent(PlayerDataEvents.BoardItemsChanged e)
    {
        // The event can arrive before the board is initialized, when there are no items to mark
        // yet.
        if (IsInitialized)
            UpdateItemCheckMarks();
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpStarted e) => SetLevelUpInProgress(true);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        // Marks and highlights return first. The boxes then open in a task that is not awaited,
        // since an event handler cannot wait.
        SetLevelUpInProgress(false);
        OpenBoxesUnlockedByEventLevel().FireAndForget();
    }

    private void SetLevelUpInProgress(bool isLevelingUp)
    {
        // The flag is stored even before initialization, so that the first update afterwards
        // already respects it.
        _isLevelUpInProgress = isLevelingUp;
        if (!IsInitialized)
            return;
        UpdateItemCheckMarks();
        HighlightDeliverableItems();
    }

    private void UpdateItemCheckMarks()
    {
        // Computed once for the whole loop, because it compares machines with the plain items.
        var itemsForMachines = GetMachinesAndTheirWantedItems();
        foreach (var item in Items)
        {
            var isWantedByTask = SavedTasks.ActiveTasks.Exists(task => task.RequiresItem(item.Entity));
            item.UpdateCheckMark(isWantedByTask, itemsForMachines.Contains(item), isShown: !_isLevelUpInProgress);
        }
    }

    private HashSet<ItemController> GetMachinesAndTheirWantedItems()
    {
        var plainItems = Items.Where(item => item.Data is PlainBoardItem && !item.Entity.IsInJellyOrBubbleOrBox()).ToList();
        var machines = Items.Where(item => item.Data is MachineBoardItem && item.Entity.IsMovable());
        HashSet<ItemController> result = [];
        foreach (var machine in machines)
        {
            var wantedItems = plainItems.FindAll(item => machine.IsMachineThatWantsItem(item.Entity));
            // A machine is marked only together with something it wants. If it wants two items on
            // the board, three entries are added; an item that two machines want is still held
            // once.
            if (wantedItems.Count == 0)
                continue;
            result.UnionWith(wantedItems);
            result.Add(machine);
        }
        return result;
    }
}
