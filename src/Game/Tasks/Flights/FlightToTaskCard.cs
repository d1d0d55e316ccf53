/*
 * Flies one delivered item from its cell to its goal on the task card. Play records the cell, item
 * data and both end points first, then locks the item, waits for the arc to end, and finally
 * removes the view and marks the goal as delivered. Each instance handles one item, and several
 * can run side by side.
 */
namespace RibbonRoom;

/// <summary>Animates the item to the task card, and then removes it from the board. It was already removed from the save.</summary>
public sealed class FlightToTaskCard(ItemController item, TaskCardController card, int goalIndex)
{
    private const float ArcHeightPerDistanceToTaskCard = 0.2f;

    public async Task Play()
    {
        var board = item.Board;
        // Kept from before the flight, to recognize afterwards whether the controller still shows
        // the same item.
        var itemData = item.ItemRuntimeData;
        var boardPosition = item.GetBoardPosition();
        var taskNo = card.CustomerTask.TaskNo;
        var from = item.Node.WorldPosition;
        var to = card.Goals.GetView(goalIndex).ItemImage.Node.WorldPosition;
        PrepareItem();
        var flightLock = item.Locks.Lock(ItemLockReason.FlightToTask);
        using var inputBlock = board.ItemInputBlocks.BlockItem(item);
        item.RunningAnimations.StartAnimation(item.ScaleAnimationDuringFlightToTaskCard, item.Node);
        item.Parts.Find<ItemCheckMarkView>()?.FadeOut();
        await item.RunningAnimations.StartAnimationTowards(CreateAnimation(from, to), item.Node, to)!.WaitForEnd(board.DestroyToken);

        LogManager.Log($"AnimateItemToTask completed. index: {goalIndex} taskNo: {taskNo} imagePosition: {to.X}");
        // Only the item of the first goal plays the arrival sound, so a task with several items
        // sounds once.
        var isFirstItemOfTask = goalIndex == 0;
        if (isFirstItemOfTask)
            SoundEffects.Play(SoundController.Sounds.TaskItemArrival);
        flightLock.Dispose();

        // If the flight was interrupted, another item may be on the cell by now.
        if (boardPosition.Item == item && item.IsStillSameItem(itemData))
            board.Placer.DestroyItemView(boardPosition);
        card.Goals.PlayGoalDeliveredAnimation(goalIndex);
    }

    private void PrepareItem()
    {
        item.Animations.KillAll();
        item.Sorting.Set(new SortingLayerAndOrder(SortingLayer.BoardCloud, 30));
    }

    /// <summary>
    /// Only the horizontal distance shapes the arc: 500 units to the side give a height of 100, and
    /// a target straight above gives a flat path. The direction is 1 to the right and otherwise -1.
    /// </summary>
    private AnimationPreset CreateAnimation(Vector2 from, Vector2 to) =>
        item.FlightToTaskCardAnimation.CopyWithStep<DoProjectileMotion>("projectile", arc =>
            arc with
            {
                StartPosition = from,
                EndPosition = to,
                ArcHeight = ArcHeightPerDistanceToTaskCard * Math.Abs(to.X - from.X),
                ArcDirection = to.X > from.X ? 1 : -1,
            }
        );
}
