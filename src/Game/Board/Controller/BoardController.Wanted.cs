namespace RibbonRoom;

// The ticks on what customers and machines wait for. While a level-up is celebrated there are none.
public partial class BoardController
    : IEventReceiver<EntityUpdateEvent.BoardItemStatusChange>,
        IEventReceiver<TaskEvent.SetLevelUpOnItems>,
        IEventReceiver<TaskEvent.LevelUpDismissed>
{
    private bool _isLevelingUp;

    public void OnEvent(EntityUpdateEvent.BoardItemStatusChange e)
    {
        if (IsInitialized)
            MarkWanted();
    }

    public void OnEvent(TaskEvent.SetLevelUpOnItems e) => SetLevelingUp(true);

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        SetLevelingUp(false);
        OpenDueBoxes().Forget();
    }

    private void SetLevelingUp(bool isLevelingUp)
    {
        _isLevelingUp = isLevelingUp;
        if (!IsInitialized)
            return;
        MarkWanted();
        LightDoneableCells();
    }

    /// <summary>Follows every change of the board and of the orders. A machine has a tick, too, while it can be served.</summary>
    private void MarkWanted()
    {
        var plain = Items.Where(item => item.Data is BoardItemDefault && !item.Entity.IsInactiveItem()).ToList();
        HashSet<ItemController> served = [];
        foreach (var machine in Items.Where(item => item.Data is BoardItemProgressive && item.Entity.IsMovable()))
            if (plain.FindAll(item => machine.IsGoal(item.Entity)) is { Count: > 0 } wishes)
                served.UnionWith(wishes.Append(machine));
        foreach (var item in Items)
            item.Mark(BoardTask.ActiveTasks.Exists(task => task.Takes(item.Entity)), served.Contains(item), isShown: !_isLevelingUp);
    }
}
