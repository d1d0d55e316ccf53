namespace RibbonRoom.Board;

public partial class ItemController
{
    public AnimationLoop TaskMoveToObjective = null!;
    public AnimationLoop TaskMoveToObjectiveScale = null!;

    public void AnimateItemToTask(
        BoardTaskItemController completedTaskItemController,
        Coordinate position,
        int goalUIIndex,
        Action<bool>? callback
    )
    {
        var (card, task, isFirst) = (completedTaskItemController, completedTaskItemController.BoardTaskItem, goalUIIndex == 0);
        FlyToCard(card, position, goalUIIndex, goalUIIndex, () =>
        {
            card.NonAnimatedGoalItemCount--;
            card.TaskDoneBoardItemsMoveEvent(task, isFirst);
            card.AnimateGoalUI(goalUIIndex);
            callback?.Invoke(isFirst);
        });
    }

    public void AnimateItemToSpecialTask(BoardTaskItemController completedTaskItemController, Coordinate position, int goalUIIndex)
    {
        var (card, task) = (completedTaskItemController, completedTaskItemController.BoardTaskItem);
        FlyToCard(card, position, goalUIIndex, 0, () =>
        {
            if (--card.NonAnimatedGoalItemCount == 0)
            {
                card.ShowSpecialTaskReward(task);
                Board.BlockAutoSpawners();
            }
            card.AnimateGoalUI(goalUIIndex);
        });
    }

    /// <summary>The item leaves the record as it takes off, and the board when it arrives.</summary>
    private void FlyToCard(BoardTaskItemController card, Coordinate position, int goalUIIndex, int slot, Action onArrival)
    {
        var data = ItemRuntimeData;
        var taskNo = card.BoardTaskItem.TaskNo;
        var (from, to) = (Node.WorldPosition, card.GoalUIList[slot].ItemImage.Node.WorldPosition);
        PrepareAnimate();

        var arc = TaskMoveToObjective.GetAnimationItem<DoProjectileMotion>("projectile")!;
        (arc.startPosition, arc.endPosition) = (from, to);
        arc.ArcHeight = 0.2f * Math.Abs(to.X - from.X);
        arc.ArcDirection = to.X > from.X ? 1 : -1;
        AnimationController.StartLoop(TaskMoveToObjectiveScale, Node);
        ItemControllerTick?.FadeOut();
        AnimationController
            .StartLoopTargetPosition(TaskMoveToObjective, Node, to)!
            .OnComplete(() =>
            {
                LogManager.Log($"AnimateItemToTask completed. index: {goalUIIndex} taskNo: {taskNo} imagePosition: {to.X}");
                if (goalUIIndex == 0)
                    SoundRaiser.Raise(SoundController.Sounds.TaskItemArrival);
                try
                {
                    onArrival();
                }
                finally
                {
                    data.IsFlyingToTask = false;
                    Board.DestroyItemSceneObject(position, true);
                }
            });
        Board.DestroyItemEntity(position);
    }

    private void PrepareAnimate()
    {
        KillTweens();
        SetSortingData(new SortingData(SortingLayerManager.BoardCloud, 30));
        ItemRuntimeData.IsFlyingToTask = true;
        Movable.SetInteractionStatus(Movable.InteractionStatus.NONCLICKABLE);
    }
}
