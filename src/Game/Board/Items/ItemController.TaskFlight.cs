namespace RibbonRoom;

public partial class ItemController
{
    public AnimationLoop TaskMoveToObjective = null!;
    public AnimationLoop TaskMoveToObjectiveScale = null!;

    /// <summary>The record has let go of the item already; the board does when it arrives.</summary>
    public async Task FlyToCard(BoardTaskItemController card, int goalUIIndex)
    {
        var (data, position, taskNo) = (ItemRuntimeData, GetPosition(), card.BoardTaskItem.TaskNo);
        var (from, to) = (Node.WorldPosition, card.ViewOfGoal(goalUIIndex).ItemImage.Node.WorldPosition);
        PrepareAnimate();

        var arc = TaskMoveToObjective.GetAnimationItem<DoProjectileMotion>("projectile")!;
        (arc.startPosition, arc.endPosition) = (from, to);
        arc.ArcHeight = 0.2f * Math.Abs(to.X - from.X);
        arc.ArcDirection = to.X > from.X ? 1 : -1;
        AnimationController.StartLoop(TaskMoveToObjectiveScale, Node);
        ItemControllerTick?.FadeOut();
        await AnimationController.StartLoopTargetPosition(TaskMoveToObjective, Node, to)!.Wait(Board.Life);

        LogManager.Log($"AnimateItemToTask completed. index: {goalUIIndex} taskNo: {taskNo} imagePosition: {to.X}");
        if (goalUIIndex == 0)
            SoundRaiser.Raise(SoundController.Sounds.TaskItemArrival);
        data.IsFlyingToTask = false;
        // Where it got lost, something else may lie there by now.
        if (position.Item == this && Holds(data))
            Board.Empty(position);
        card.AnimateGoalUI(goalUIIndex);
    }

    private void PrepareAnimate()
    {
        KillTweens();
        SetSortingData(new SortingData(SortingLayerManager.BoardCloud, 30));
        ItemRuntimeData.IsFlyingToTask = true;
        Movable.SetInteractionStatus(DraggableItem.InteractionStatus.NONCLICKABLE);
    }
}
