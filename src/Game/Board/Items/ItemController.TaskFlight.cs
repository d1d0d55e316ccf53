namespace RibbonRoom;

public partial class ItemController
{
    private const float ArcHeightPerDistanceToTaskCard = 0.2f;

    public AnimationPreset FlightToTaskCardAnimation = null!;
    public AnimationPreset ScaleAnimationDuringFlightToTaskCard = null!;

    /// <summary>Animates the item to the task card, and then removes it from the board. It was already removed from the save.</summary>
    public async Task FlyToTaskCard(TaskCardController card, int goalIndex)
    {
        var ownData = ItemRuntimeData;
        var boardPosition = GetBoardPosition();
        var taskNo = card.CustomerTask.TaskNo;
        var from = Node.WorldPosition;
        var to = card.GetGoalView(goalIndex).ItemImage.Node.WorldPosition;
        PrepareFlightToTaskCard();
        RunningAnimations.StartAnimation(ScaleAnimationDuringFlightToTaskCard, Node);
        CheckMarkView?.FadeOut();
        await RunningAnimations.StartAnimationTowards(CreateFlightToTaskCard(from, to), Node, to)!.WaitForEnd(Board.DestroyToken);

        LogManager.Log($"AnimateItemToTask completed. index: {goalIndex} taskNo: {taskNo} imagePosition: {to.X}");
        var isFirstItemOfTask = goalIndex == 0;
        if (isFirstItemOfTask)
            SoundEffects.Play(SoundController.Sounds.TaskItemArrival);
        ownData.IsFlyingToTask = false;

        // If the flight was interrupted, another item may be on the cell by now.
        if (boardPosition.Item == this && IsStillSameItem(ownData))
            Board.Placer.DestroyItemView(boardPosition);
        card.PlayGoalDeliveredAnimation(goalIndex);
    }

    private void PrepareFlightToTaskCard()
    {
        KillTweens();
        SetSorting(new SortingLayerAndOrder(SortingLayer.BoardCloud, 30));
        ItemRuntimeData.IsFlyingToTask = true;
        PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.NONCLICKABLE);
    }

    private AnimationPreset CreateFlightToTaskCard(Vector2 from, Vector2 to) =>
        FlightToTaskCardAnimation.CopyWithStep<DoProjectileMotion>("projectile", arc =>
            arc with
            {
                StartPosition = from,
                EndPosition = to,
                ArcHeight = ArcHeightPerDistanceToTaskCard * Math.Abs(to.X - from.X),
                ArcDirection = to.X > from.X ? 1 : -1,
            }
        );
}
