namespace RibbonRoom;

public partial class ItemController
{
    private const float TaskFlightArcHeightPerDistance = 0.2f;

    public AnimationPreset TaskFlightLoop = null!;
    public AnimationPreset TaskFlightScaleLoop = null!;

    /// <summary>Animates the item to the task card, and then removes it from the board. It was already removed from the save.</summary>
    public async Task FlyToTaskCard(TaskCardController card, int goalIndex)
    {
        var ownData = ItemRuntimeData;
        var boardPosition = GetBoardPosition();
        var taskNo = card.CustomerTask.TaskNo;
        var from = Node.WorldPosition;
        var to = card.GetGoalView(goalIndex).ItemImage.Node.WorldPosition;
        PrepareTaskFlight();
        SetTaskFlightArc(from, to);
        RunningAnimations.StartAnimation(TaskFlightScaleLoop, Node);
        CheckMarkView?.FadeOut();
        await RunningAnimations.StartAnimationTowards(TaskFlightLoop, Node, to)!.WaitForEnd(Board.DestroyToken);

        LogManager.Log($"AnimateItemToTask completed. index: {goalIndex} taskNo: {taskNo} imagePosition: {to.X}");
        var isFirstItemOfTask = goalIndex == 0;
        if (isFirstItemOfTask)
            SoundEffects.Play(SoundController.Sounds.TaskItemArrival);
        ownData.IsFlyingToTask = false;

        // If the flight was interrupted, another item may be on the cell by now.
        if (boardPosition.Item == this && IsStillSameItem(ownData))
            Board.RemoveItemFromPosition(boardPosition);
        card.PlayGoalDeliveredAnimation(goalIndex);
    }

    private void PrepareTaskFlight()
    {
        KillTweens();
        SetSorting(new LayerAndOrder(SortingLayerManager.BoardCloud, 30));
        ItemRuntimeData.IsFlyingToTask = true;
        DraggableItem.SetInteractionStatus(ItemPointerInput.InteractionStatus.NONCLICKABLE);
    }

    private void SetTaskFlightArc(Vector2 from, Vector2 to)
    {
        var arc = TaskFlightLoop.FindStepByKey<DoProjectileMotion>("projectile")!;
        arc.startPosition = from;
        arc.endPosition = to;
        arc.ArcHeight = TaskFlightArcHeightPerDistance * Math.Abs(to.X - from.X);
        arc.ArcDirection = to.X > from.X ? 1 : -1;
    }
}
