/*
 * Feeds board events into the tutorial. Handlers test the open step against the event and pass its
 * index to Finish, which closes it and records what was learned. Actions done without being
 * taught, such as feeding a machine or opening a box, are recorded directly through AddComplete.
 * Dragging and merging also steer two shared fields, the drag flag and the remaining hold time.
 */
using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// What happens on the board: the open step hears of it, and what she finds out alone is noted.
public sealed partial class TutorialController
    : IEventReceiver<BoardEvent.ItemDragStarted>,
        IEventReceiver<BoardEvent.ItemDragStopped>,
        IEventReceiver<BoardEvent.Merge>,
        IEventReceiver<BoardEvent.MergeCompleted>,
        IEventReceiver<BoardEvent.BoardItemPositionUpdateStart>,
        IEventReceiver<BoardEvent.BoardItemPositionUpdate>,
        IEventReceiver<BoardEvent.Spawning>,
        IEventReceiver<BoardEvent.BoardItemRemoved>,
        IEventReceiver<BoardEvent.RemoveFromRewardUI>,
        IEventReceiver<BoardEvent.Collecting>,
        IEventReceiver<BoardEvent.ActiveInfoItemChange>
{
    /// <summary>
    /// Serves both as the length of the hold and as the limit below which MergeCompleted clears it.
    /// </summary>
    private const float LongestMerge = 1;

    private bool _hasDraggingItem;

    public void OnEvent(BoardEvent.ItemDragStarted e)
    {
        _hasDraggingItem = true;
        Guide.Hand.Hide();
    }

    public void OnEvent(BoardEvent.ItemDragStopped e) => _hasDraggingItem = false;

    public void OnEvent(BoardEvent.Merge e)
    {
        // The merge that ends a step plays to its end before the next drag begins.
        if (ActiveTutorialStep?.IsCompleted(e.SpawnedItem) == true)
            Hold(LongestMerge);
    }

    public void OnEvent(BoardEvent.MergeCompleted e)
    {
        // Comes before the step is tested, so the update is not skipped on any path through this
        // handler.
        UpdateStep();
        // With 0.4 seconds left the hold ends at once, while one with 3 seconds left was meant for
        // something longer and keeps running.
        if (_holdSeconds <= LongestMerge)
            _holdSeconds = 0;
        // Without an open step the result itself shows what is known. A sewing machine at level 1
        // records nothing, and at level 3 it records six steps, counted up from SewingThread, so
        // those steps must keep consecutive enum values.
        if (ActiveTutorialStep is not { } step)
        {
            if (e.NewItem != null)
                OfferAutoSpawnerPopup(e.NewItem);
            // Who feeds a machine alone knows how. Three steps teach each meal.
            if (e.NewItem?.Data is { SetID: ItemSetIDs.SewingMachine, Level: var level })
                for (var taught = SewingThread; taught < SewingThread + 3 * (level - 1); taught++)
                    AddComplete(taught);
            else if (e.NewItem?.Data is { SetID: ItemSetIDs.VendingMachine, Level: 2 })
                AddComplete(GetToken, SelectToken, InsertToken);
        }
        else if (step.IsCompleted(e.NewItem?.Data))
            Finish(step.Index);
    }

    public void OnEvent(BoardEvent.BoardItemPositionUpdateStart e)
    {
        // Moves and other placements do not count as spawns.
        if (e.Type != ItemController.PositionUpdateType.SPAWN)
            return;
        (GetTutorialStep(FirstJelly) as JellyStep)?.NoteSpawn(e.Item);
        if (ActiveTutorialStep is { } step && step.IsCompletedBySpawn())
            Finish(step.Index);
    }

    public void OnEvent(BoardEvent.BoardItemPositionUpdate e) => UpdateStep();

    public void OnEvent(BoardEvent.Spawning e)
    {
        if (e.Spawner.Data is { SetID: ItemSetIDs.EnergyBox or ItemSetIDs.BigEnergyBox, Level: 1 })
            AddComplete(EnergyBoxHint);
    }

    public void OnEvent(BoardEvent.BoardItemRemoved e)
    {
        // Storing a box takes it off the board without opening it, so its hints must stay
        // available.
        if (e.IsStored)
            return;
        // The loop does not stop at the first match, so several hints about the same box are all
        // recorded.
        foreach (var step in TutorialSteps.Values)
        {
            if (step is not BoxHintStep { IsRecorded: true } hint || !hint.IsAbout(e.Item))
                continue;
            hint.AddComplete();
            // The boosters wait for the chest's step, which a player too quick for any hint would never pass.
            if (BoardController.BoardData.DiscoveryBoxIdList.Contains(e.Item.Entity.SetID))
                AddComplete(ChestEmptied);
        }
    }

    public void OnEvent(BoardEvent.RemoveFromRewardUI e)
    {
        if (ActiveTutorialStep is RewardsAreaStep step)
            Finish(step.Index);
    }

    public void OnEvent(BoardEvent.Collecting e)
    {
        // Needs no open step: Finish also records a closed step if it is marked as learned alone,
        // together with the steps it covers.
        if (CollectableStep.IsTaughtWith(e.Kind.SetID))
            Finish(Collectable);
    }

    public void OnEvent(BoardEvent.ActiveInfoItemChange e)
    {
        // The event only says that the selection changed, so the step checks whether the right
        // thing is selected.
        if (ActiveTutorialStep is SelectionStep step && step.IsDone())
            Finish(step.Index);
    }
}
