namespace RibbonRoom;

// The item's timers, and the marks that show who wants it: green for a task, blue for a progressive item.
public partial class ItemController
{
    protected override void UpdatePlayingTick()
    {
        if (!IsOnBoard || Entity.IsJellyOrBoxedItem() || ItemRuntimeData.SpawnLock)
            return;
        if (Entity.IsBubbled)
        {
            CheckBubbleTime();
            return;
        }
        UpdateSpawners();
        SetGoalTick();
    }

    protected override void UpdateTutorialTick()
    {
        if (IsOnBoard)
            SetGoalTick();
    }

    public void SetGoalTick()
    {
        if (Data is BoardItemProgressive)
            MarkProgressiveGoals();
        ShowGoalTick();
    }

    /// <summary>Derives the marks anew; every item does so whenever the board or its tasks change.</summary>
    public void ArrangeItemTickImage()
    {
        if (!IsOnBoard)
            return;
        var wasMarked = ItemRuntimeData.IsTick;
        if (Data is BoardItemDefault)
            FindProgressiveClaim();
        else if (Data is BoardItemProgressive)
            MarkProgressiveGoals();

        ItemRuntimeData.IsTaskTick = Board.BoardTask.ActiveTasks.Exists(task => task.Takes(Entity));
        ShowGoalTick();
        if (!wasMarked && ItemRuntimeData.IsTick)
            EventBus<BoardEvent.ItemBecomeTick>.Raise(new(this));
    }

    private bool CanAskForGoal => Data is BoardItemProgressive && !ItemRuntimeData.MergeTargetLock && Entity.IsMovable();

    private void ShowGoalTick()
    {
        if (ItemRuntimeData.LevelUp)
            Board.Unmark(GetPosition());
        else if (ItemRuntimeData.IsTick && !Entity.IsInactiveItem())
            GetItemTick().SetTickSprite();
        else
            DestroyItemTick();
    }

    private void FindProgressiveClaim()
    {
        ItemRuntimeData.IsProgressiveTick = default;
        if (!Entity.IsMovable())
            return;
        foreach (var position in Board.Positions)
        {
            if (position.Item is not { CanAskForGoal: true } asker || !asker.IsGoal(Entity))
                continue;
            ItemRuntimeData.IsProgressiveTick = (asker.Entity.SetID, true);
            asker.SetGoalTick();
            return;
        }
    }

    private void MarkProgressiveGoals()
    {
        if (!CanAskForGoal)
            return;
        var setID = Entity.SetID;
        ItemRuntimeData.IsProgressiveTick = default;
        foreach (var position in Board.Positions)
        {
            if (position.Item is not { Data: BoardItemDefault } plain)
                continue;
            var (markedBy, wasMarked) = plain.ItemRuntimeData.IsProgressiveTick;
            if (markedBy != 0 && markedBy != setID)
                continue;
            var wanted = IsGoal(plain.Entity) && !plain.Entity.IsInactiveItem();
            if (wanted)
                ItemRuntimeData.IsProgressiveTick = (setID, true);
            if (wanted == wasMarked)
                continue;
            plain.ItemRuntimeData.IsProgressiveTick = (setID, wanted);
            plain.ShowGoalTick();
        }
    }
}
