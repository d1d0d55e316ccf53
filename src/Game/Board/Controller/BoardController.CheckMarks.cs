namespace RibbonRoom;

// Check marks on items that a task or a progressive item needs. They are hidden during a level-up.
public partial class BoardController
    : IEventReceiver<EntityUpdateEvents.BoardItemsChanged>,
        IEventReceiver<TaskEvents.LevelUpStarted>,
        IEventReceiver<TaskEvents.LevelUpClosed>
{
    private bool _isLevelingUp;

    public void OnEvent(EntityUpdateEvents.BoardItemsChanged e)
    {
        if (IsInitialized)
            UpdateCheckMarks();
    }

    public void OnEvent(TaskEvents.LevelUpStarted e) => SetLevelingUp(true);

    public void OnEvent(TaskEvents.LevelUpClosed e)
    {
        SetLevelingUp(false);
        OpenBoxesOfReachedLevels().FireAndForget();
    }

    private void SetLevelingUp(bool isLevelingUp)
    {
        _isLevelingUp = isLevelingUp;
        if (!IsInitialized)
            return;
        UpdateCheckMarks();
        HighlightDeliverableCells();
    }

    private void UpdateCheckMarks()
    {
        var itemsForMachines = GetWantedItemsAndTheirMachines();
        foreach (var item in Items)
        {
            var isWantedByTask = BoardTask.ActiveTasks.Exists(task => task.AcceptsItem(item.Entity));
            item.UpdateCheckMark(isWantedByTask, itemsForMachines.Contains(item), isShown: !_isLevelingUp);
        }
    }

    private HashSet<ItemController> GetWantedItemsAndTheirMachines()
    {
        var plainItems = Items.Where(item => item.Data is BoardItemPlain && !item.Entity.IsInJellyBubbleOrBox()).ToList();
        var machines = Items.Where(item => item.Data is BoardItemProgressive && item.Entity.IsMovable());
        HashSet<ItemController> result = [];
        foreach (var machine in machines)
        {
            var wantedItems = plainItems.FindAll(item => machine.WantsItem(item.Entity));
            if (wantedItems.Count == 0)
                continue;
            result.UnionWith(wantedItems);
            result.Add(machine);
        }
        return result;
    }
}
