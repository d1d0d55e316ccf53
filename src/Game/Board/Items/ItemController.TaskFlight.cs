namespace RibbonRoom;

public partial class ItemController
{
    public AnimationLoop TaskFlightLoop = null!;
    public AnimationLoop TaskFlightScaleLoop = null!;

    /// <summary>The record has let go of the item already; the board does when it arrives.</summary>
    public async Task FlyToTaskCard(TaskCardController card, int goalIndex)
    {
        var (data, position, taskNo) = (ItemRuntimeData, GetPosition(), card.BoardTaskItem.TaskNo);
        var (from, to) = (Node.WorldPosition, card.GetGoalView(goalIndex).ItemImage.Node.WorldPosition);
        PrepareTaskFlight();

        var arc = TaskFlightLoop.GetAnimationItem<DoProjectileMotion>("projectile")!;
        (arc.startPosition, arc.endPosition) = (from, to);
        arc.ArcHeight = 0.2f * Math.Abs(to.X - from.X);
        arc.ArcDirection = to.X > from.X ? 1 : -1;
        AnimationController.StartLoop(TaskFlightScaleLoop, Node);
        CheckMarkView?.FadeOut();
        await AnimationController.StartLoopTowards(TaskFlightLoop, Node, to)!.WaitForEnd(Board.DestroyToken);

        LogManager.Log($"AnimateItemToTask completed. index: {goalIndex} taskNo: {taskNo} imagePosition: {to.X}");
        if (goalIndex == 0)
            SoundEffects.Play(SoundController.Sounds.TaskItemArrival);
        data.IsFlyingToTask = false;
        // Where it got lost, something else may lie there by now.
        if (position.Item == this && IsSameItem(data))
            Board.ClearPosition(position);
        card.PlayGoalDeliveredAnimation(goalIndex);
    }

    private void PrepareTaskFlight()
    {
        KillTweens();
        SetSortingData(new SortingData(SortingLayerManager.BoardCloud, 30));
        ItemRuntimeData.IsFlyingToTask = true;
        DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.NONCLICKABLE);
    }
}
