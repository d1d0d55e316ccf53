/*
 * Sends the items that a completed task takes to its card, and answers which items fit goals and
 * how far a set is merged. AnimateDoneBoardTaskItems pairs matched cells with goals, while
 * AnimateDoneAllSpecialTaskItems uses the caller's cells in their given order. Both pass each item
 * through PrepareItemToScrollableAreaAnimation, which ends its drag and locks it before its flight
 * starts.
 */
namespace RibbonRoom.Board;

// Handing a task's items over to its card.
public partial class BoardController
{
    public void AnimateDoneBoardTaskItems(BoardTaskItemController completedTaskItemController, Action<bool>? callback)
    {
        var task = completedTaskItemController.BoardTaskItem;
        var goals = task.GetGoals();
        var matched = EventEntity?.GetMatchedPositionEntities(goals) ?? BoardEntity.GetMatchedPositionEntities(goals);
        var candidates = matched.Select(saved => GetPosition(saved.Index)!).ToList();
        // Dropping empty cells here is what permits position.Item! in the loop below.
        if (candidates.RemoveAll(position => position.Item == null) > 0)
            LogManager.Log("Bug(QR-7089): Board position item null");
        for (var i = 0; i < goals.Count; i++)
        {
            var goal = goals[i];
            if (candidates.Find(position => IsTaskGoal(position.Item!, goal)) is not { } taken)
                continue;
            // A cell serves one goal only: for goals A, A, B and candidates A, B, A, the goals
            // take candidates 0, 2 and 1.
            candidates.Remove(taken);
            PrepareItemToScrollableAreaAnimation(taken).AnimateItemToTask(completedTaskItemController, taken.Index, i, callback);
        }
    }

    public void AnimateDoneAllSpecialTaskItems(
        BoardTaskItemController completedTaskItemController,
        List<BoardPositionEntity> positionsMatched
    )
    {
        for (var i = 0; i < positionsMatched.Count; i++)
        {
            if (GetPosition(positionsMatched[i].Index) is not { Item: { } item } position)
                continue;
            item.RemoveJelly(false);
            PrepareItemToScrollableAreaAnimation(position).AnimateItemToSpecialTask(completedTaskItemController, position.Index, i);
        }
    }

    /// <summary>Adds the task's season points, and answers whether they reach a new phase.</summary>
    public bool ArrangeSeasonPassPoints(BoardTaskItem boardTaskItem) =>
        !IsEventBoard && SeasonPassHandler.Current?.AddTaskPoints(boardTaskItem) == true;

    public bool IsTaskGoal(ItemController item, BoardTaskGoal goalItem) => item.Entity.ToItemInfo() == goalItem.AsHeld();

    /// <summary>For each goal, the list index of the first usable item of its kind; none when no goal has one.</summary>
    public List<int>? FindDoneItems(List<BoardTaskItemController> tasks)
    {
        // Each search starts from the first position, so two goals of one kind give the same index
        // twice. A goal without an item is dropped, so the result need not line up with the goals.
        var found = tasks
            .SelectMany(card => card.BoardTaskItem.GetTakenItems())
            .Select(kind =>
                _positions.FindIndex(position => position.Item?.Entity is { } item && !item.IsInactiveItem() && item.ToItemInfo() == kind)
            )
            .Where(index => index >= 0)
            .ToList();
        return found.Count > 0 ? found : null;
    }

    /// <summary>The level, with a fraction, that all the player's items of a set would reach if merged.</summary>
    public float GetTotalMergeLevel(int setID)
    {
        if (BoardEntity == null)
            return -1;
        // Two items merge into one of the next level, so level n weighs 2 to the power n: levels
        // 3, 3 and 2 give 8 + 8 + 4 = 20, and Log2 makes that about 4.32.
        var sum = SavedPositions
            .Where(saved => saved.Cell.LockedItemSetID == setID || saved.Item?.SetID == setID)
            .Select(saved => saved.Item?.Level ?? saved.Cell.LockedItemLevel)
            .Concat(GetActiveRewards().Where(reward => reward.SetID == setID).Select(reward => reward.Level))
            .Concat(GetInventoryEntity().InventoryItems.Where(item => item.SetID == setID).Select(item => item.Level))
            .Sum(level => MathF.Pow(2, level));
        // A set without items returns 0, because Log2 of 0 would be negative infinity.
        return sum == 0 ? 0 : MathF.Log2(sum);
    }

    private ItemController PrepareItemToScrollableAreaAnimation(BoardPosition position)
    {
        var item = position.Item!;
        if (item.ItemRuntimeData.DragLock)
            item.CancelDrag();
        item.Settle();
        position.Cell.DisableDoneableBackground();
        // Only the frame goes; SelectedPosition still points at this cell.
        if (SelectedPosition == position)
            position.Cell.Deselect();
        item.ItemRuntimeData.SpawnLock = true;
        item.SetColliderState(false);
        SendBoardActionAnalyticEvent(
            Movable.BoardActionType.Task,
            position.Index.ToString(),
            ANALYTIC_EVENT_TASK_COMPLETE_NAME,
            item.Data,
            null
        );
        return item;
    }
}
