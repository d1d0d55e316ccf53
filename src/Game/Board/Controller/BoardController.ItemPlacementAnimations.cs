/*
 * Brings a placed item to its cell in a way that depends on its ItemOrigin. AnimateItemPlacement
 * picks the path: merged items play their own appearance, loaded and unpacked ones settle at once,
 * and others are thrown or glide to the cell. Apart from merged items, every path ends in
 * FinishItemPlacement, either directly or in a callback after the movement. Thrown items raise
 * ItemPlacementStarted before the flight and ItemPlacementFinished after it, while gliding items
 * raise only the latter.
 */
namespace RibbonRoom;

using UpdateType = ItemController.PlacementType;

// Animates placed items, raises the placement events and shows a text for newly discovered items.
public partial class BoardController
{
    /// <summary>
    /// An archived item is looked up by its original, so it counts as visible if the original is.
    /// Without an item collection the result is false.
    /// </summary>
    public bool ShouldShowNewItemFoundText(ItemController item) =>
        !IsEventBoard
        && ItemCollection is { IsUnlocked: true, AreDiscoveryGemsEnabled: true }
        && ItemCollection.IsVisibleInCollection(item.Entity.ToItemInfo().ToOriginalOfArchivedItem());

    public void ShowNewItemFoundText(ItemController item, bool isTutorialActive) =>
        WarningTextPresenter
            .ShowWarningOfType(ItemController.BoardWarningType.NEW_ITEM_FOUND, item.Node.WorldPosition + new Vector2(0, 0.56f))
            ?.SetLayerAndOrder(isTutorialActive);

    private static void RaiseItemPlacementStarted(ItemController item, UpdateType placementType) =>
        EventBus<BoardEvents.ItemPlacementStarted>.Raise(new(item, placementType));

    private static void RaiseItemPlacementFinished(ItemController item, UpdateType placementType) =>
        EventBus<BoardEvents.ItemPlacementFinished>.Raise(new(item, placementType));

    /// <param name="isDiscovery">True to show the discovery text when the item lands.</param>
    private void AnimateItemPlacement(ItemController item, BoardPosition position, ItemOrigin origin, bool isDiscovery)
    {
        // A merged item returns early, so the spawn lock, sorting and pointer changes below are
        // not applied to it here.
        if (origin == ItemOrigin.Merged)
        {
            PlayMergedItemAppearance(item, () =>
            {
                EventBus<BoardEvents.MergeCompleted>.Raise(new(item));
                // The callback runs later, and by then the item may have left the board. The text
                // would then appear at a place without the item.
                if (isDiscovery && item.IsOnBoard)
                    ShowNewItemFoundText(item, ActiveTutorialStepId != TutorialStepId.None);
            });
            return;
        }
        item.ItemRuntimeData.SpawnLock = true;
        item.UpdateSorting(moveToFront: true);
        item.SetPointerEnabled(false);
        switch (origin)
        {
            // Items from the save appear without movement, placement events or discovery text,
            // because nothing new has happened to them.
            case ItemOrigin.Loaded:
                item.SetScale(1);
                FinishItemPlacement(item);
                break;
            // These items appear in their cell without travelling, so the placement is finished
            // before ItemPlacementStarted is raised, and ItemPlacementFinished is not raised here.
            case ItemOrigin.FromBubble or ItemOrigin.Unpacked:
                item.PlayAppearAnimation();
                if (origin == ItemOrigin.Unpacked)
                    SelectPosition(position);
                FinishItemPlacement(item, isDiscovery);
                RaiseItemPlacementStarted(item, UpdateType.SPAWN);
                HighlightDeliverableItems();
                break;
            case ItemOrigin.FromSpawner or ItemOrigin.FromBox or ItemOrigin.BesideMerge or ItemOrigin.Upgraded or ItemOrigin.CutOff:
                if (IsTutorialStepActive(TutorialStepId.OpenFirstBox))
                    NotifyTutorialThatStepIsDone(TutorialStepId.OpenFirstBox);
                ThrowNewItemToCell(item, position, UpdateType.SPAWN, isDiscovery);
                break;
            case ItemOrigin.FromBag or ItemOrigin.FromBin or ItemOrigin.Won:
                // Paired with the unblocking in FinishItemThrow, which recognises these origins by
                // PANEL_ANIMATION. Passing another placement type here would leave the spawners
                // blocked by this call.
                BlockAutoSpawners();
                item.SetScale(1);
                ThrowNewItemToCell(item, position, UpdateType.PANEL_ANIMATION, isDiscovery);
                break;
            case ItemOrigin.Swapped or ItemOrigin.SteppedAside:
                item.ItemRuntimeData.ClickDownLock = true;
                GlideItemToCell(item, ItemSwapAnimation, () =>
                {
                    // Only the swapped item takes the selection, and only if the player isn't
                    // dragging an item by the time the glide ends. An item that stepped aside
                    // leaves the selection as it is.
                    if (origin == ItemOrigin.Swapped)
                        SelectPositionUnlessPlayerDragsItem(position);
                    FinishItemPlacement(item, isDiscovery);
                    RaiseItemPlacementFinished(item, UpdateType.SWAP);
                });
                break;
            default:
                // An item that is still scaled to zero would glide invisibly, so it appears first.
                if (item.Node.Scale == Vector2.Zero)
                    item.PlayAppearAnimation();
                if (origin == ItemOrigin.Moved)
                    SelectPosition(position);
                GlideItemToCell(item, ItemMoveAnimation, () =>
                {
                    FinishItemPlacement(item, isDiscovery);
                    RaiseItemPlacementFinished(item, UpdateType.MOVE);
                });
                break;
        }
    }

    /// <summary>Throws the item to its cell. If a tutorial follows, the input is blocked until the item has landed.</summary>
    private void ThrowNewItemToCell(ItemController item, BoardPosition position, UpdateType placementType, bool isDiscovery)
    {
        // Checked before the event is raised, because the event may complete the active tutorial step.
        var isTutorialDue = TutorialController.IsBoardStepDue();
        RaiseItemPlacementStarted(item, placementType);
        // The block is released in onLandedOrInterrupted rather than onLanded, so that an
        // interrupted throw can't leave the input blocked. Without a due tutorial there is no
        // block to release.
        var inputBlock = isTutorialDue ? InputBlocker.Block(this) : null;
        ThrowItemToCell(
            item,
            position.Cell,
            onLanded: () => FinishItemThrow(item, placementType, isDiscovery, isTutorialDue),
            onLandedOrInterrupted: () => inputBlock?.Dispose()
        );
    }

    private void FinishItemThrow(ItemController item, UpdateType placementType, bool isDiscovery, bool isTutorialDue)
    {
        FinishItemPlacement(item, isDiscovery, isTutorialDue);
        item.ItemEffectsController.CreateMaxLevelShineIfNeeded();
        // Unblocks the auto spawners, unless the player can still undo a sale. They could otherwise fill the cell of the sold item.
        var wereSpawnersBlocked = placementType == UpdateType.PANEL_ANIMATION;
        // Comparing with true means that a missing sell button counts as no pending undo, so the
        // spawners are unblocked.
        if (wereSpawnersBlocked && SellButtonController?.IsUndoButtonShown() != true)
            UnblockAutoSpawners();
        RaiseItemPlacementFinished(item, placementType);
    }

    /// <summary>
    /// A thrown item passes the tutorial state from before its event, since the active step may
    /// have changed during the flight. Either state is enough to place the text as during a
    /// tutorial.
    /// </summary>
    private void FinishItemPlacement(ItemController item, bool isDiscovery, bool isTutorialDue = false)
    {
        if (isDiscovery)
            ShowNewItemFoundText(item, isTutorialDue || ActiveTutorialStepId != TutorialStepId.None);
        FinishItemPlacement(item);
    }
}
