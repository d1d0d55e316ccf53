/*
 * Brings a view to its cell in a way that depends on its ItemOrigin: it stands there at once,
 * appears in place, glides or is thrown. ItemPlacer registers the view on its position and then
 * calls AnimateItemPlacement. Glides and throws finish in callbacks, which complete the placement
 * and raise the finished event. For merges, moves and swaps, ItemMerger and ItemMover raise the
 * started event through the static method here.
 */
namespace RibbonRoom;

/// <summary>Animates placed items, raises the placement events and shows a text for newly discovered items.</summary>
public sealed class ItemPlacementAnimator(
    ItemDiscoveries discoveries,
    BoardTutorial tutorial,
    SpawnerControl spawnerControl,
    ItemSelection selection,
    BoardControllerBase board
)
{
    public static void RaiseItemPlacementStarted(ItemController item, ItemPlacementType placementType) =>
        EventBus<BoardEvents.ItemPlacementStarted>.Raise(new(item, placementType));

    public static void RaiseItemPlacementFinished(ItemController item, ItemPlacementType placementType) =>
        EventBus<BoardEvents.ItemPlacementFinished>.Raise(new(item, placementType));

    /// <param name="isDiscovery">True to show the discovery text when the item lands.</param>
    public void AnimateItemPlacement(ItemController item, BoardPosition position, ItemOrigin origin, bool isDiscovery)
    {
        // A merged item appears in place on its cell, so it returns early and skips the cell lock
        // and the pointer block below.
        if (origin == ItemOrigin.Merged)
        {
            board.PlayMergedItemAppearance(item, () =>
            {
                EventBus<BoardEvents.MergeCompleted>.Raise(new(item));
                // The item may have left the board while its appearance was playing, and then it
                // gets no text.
                if (isDiscovery && item.IsOnBoard)
                    discoveries.ShowNewItemFoundText(item, tutorial.ActiveStep != null);
            });
            return;
        }
        item.Locks.LeaveCell();
        item.Sorting.Update(moveToFront: true);
        item.SetPointerEnabled(false);
        switch (origin)
        {
            // No animation, event or discovery text. ItemPlacer also uses this origin to replace a
            // view whose placement failed, so this case should stay simple.
            case ItemOrigin.Loaded:
                item.SetScale(1);
                BoardControllerBase.FinishItemPlacement(item);
                break;
            case ItemOrigin.FromBubble or ItemOrigin.Unpacked:
                item.Animations.PlayAppear();
                if (origin == ItemOrigin.Unpacked)
                    selection.SelectPosition(position);
                // The placement is completed at once and does not wait for the appear animation.
                FinishItemPlacement(item, isDiscovery);
                RaiseItemPlacementStarted(item, ItemPlacementType.SPAWN);
                break;
            case ItemOrigin.FromSpawner or ItemOrigin.FromBox or ItemOrigin.BesideMerge or ItemOrigin.Upgraded or ItemOrigin.CutOff:
                // Such a step must end before the throw, because ThrowNewItemToCell then asks
                // whether the next step is due.
                if (tutorial.ActiveStep is { EndsBeforeSpawnedItemFlies: true } step)
                    tutorial.NotifyThatStepIsDone(step.Id);
                ThrowNewItemToCell(item, position, ItemPlacementType.SPAWN, isDiscovery);
                break;
            case ItemOrigin.FromBag or ItemOrigin.FromBin or ItemOrigin.Won:
                item.SetScale(1);
                ThrowNewItemToCell(item, position, ItemPlacementType.PANEL_ANIMATION, isDiscovery);
                break;
            case ItemOrigin.Swapped or ItemOrigin.SteppedAside:
                BoardControllerBase.GlideItemToCell(item, board.ItemSwapAnimation, () =>
                {
                    // Only the dragged item is selected on landing. The item that stepped aside
                    // shares the glide but leaves the selection alone.
                    if (origin == ItemOrigin.Swapped)
                        selection.SelectPositionUnlessPlayerDragsItem(position);
                    FinishItemPlacement(item, isDiscovery);
                    RaiseItemPlacementFinished(item, ItemPlacementType.SWAP);
                });
                break;
            // Reached by FromCloud, Remains and Moved. A view still at scale zero has to appear
            // first, or its glide would be invisible.
            default:
                if (item.Node.Scale == Vector2.Zero)
                    item.Animations.PlayAppear();
                if (origin == ItemOrigin.Moved)
                    selection.SelectPosition(position);
                BoardControllerBase.GlideItemToCell(item, board.ItemMoveAnimation, () =>
                {
                    FinishItemPlacement(item, isDiscovery);
                    RaiseItemPlacementFinished(item, ItemPlacementType.MOVE);
                });
                break;
        }
    }

    /// <summary>Throws the item to its cell. If a tutorial follows, the input is blocked until the item has landed.</summary>
    private void ThrowNewItemToCell(ItemController item, BoardPosition position, ItemPlacementType placementType, bool isDiscovery)
    {
        // Checked before the event is raised, because the event may complete the active tutorial step.
        var isTutorialDue = tutorial.IsNextStepDue();
        // Only items from a bag, a bin or a win hold back the auto spawners during the flight. For
        // a spawned item this is null, and nothing has to be released.
        var autoSpawnerBlock = placementType == ItemPlacementType.PANEL_ANIMATION ? spawnerControl.BlockAutoSpawners() : null;
        RaiseItemPlacementStarted(item, placementType);
        var inputBlock = isTutorialDue ? InputBlocker.Block(board) : null;
        board.ThrowItemToCell(
            item,
            position.Cell,
            onLanded: () => FinishItemThrow(item, placementType, isDiscovery, isTutorialDue),
            onLandedOrInterrupted: () =>
            {
                // Released here and not in onLanded, so that an interrupted throw does not leave
                // the input or the auto spawners blocked.
                autoSpawnerBlock?.Dispose();
                inputBlock?.Dispose();
            }
        );
    }

    private void FinishItemThrow(ItemController item, ItemPlacementType placementType, bool isDiscovery, bool isTutorialDue)
    {
        // Passes on the value from before the throw, because the tutorial may have moved on during
        // the flight.
        FinishItemPlacement(item, isDiscovery, isTutorialDue);
        item.ItemEffectsController.CreateMaxLevelShineIfNeeded();
        RaiseItemPlacementFinished(item, placementType);
    }

    private void FinishItemPlacement(ItemController item, bool isDiscovery, bool isTutorialDue = false)
    {
        // The second argument is true if a tutorial was due at the throw or is active now. Glides
        // and appearing items leave isTutorialDue false, so for them only the active step counts.
        if (isDiscovery)
            discoveries.ShowNewItemFoundText(item, isTutorialDue || tutorial.ActiveStep != null);
        BoardControllerBase.FinishItemPlacement(item);
    }
}
