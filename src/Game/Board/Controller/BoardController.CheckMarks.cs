namespace RibbonRoom;

// The ticks on what customers and machines wait for. While a level-up is celebrated there are none.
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

    /// <summary>Follows every change of the board and of the orders. A machine has a tick, too, while it can be served.</summary>
    private void UpdateCheckMarks()
    {
        var plain = Items.Where(item => item.Data is BoardItemPlain && !item.Entity.IsInactiveItem()).ToList();
        HashSet<ItemController> served = [];
        foreach (var machine in Items.Where(item => item.Data is BoardItemProgressive && item.Entity.IsMovable()))
            if (plain.FindAll(item => machine.IsWantedItem(item.Entity)) is { Count: > 0 } wishes)
                served.UnionWith(wishes.Append(machine));
        foreach (var item in Items)
            item.UpdateCheckMark(
                BoardTask.ActiveTasks.Exists(task => task.AcceptsItem(item.Entity)),
                served.Contains(item),
                isShown: !_isLevelingUp
            );
    }
}
