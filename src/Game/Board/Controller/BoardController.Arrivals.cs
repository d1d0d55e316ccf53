/*
 * Brings a placed item to rest on its cell and tells the rest of the game about it. ComeToRest
 * chooses the motion by the item's origin: a merged item pops up, others appear at once, are
 * thrown by Fly or glide. Except for merged items, every path ends in FreeToPlay, mostly through
 * Land, which first greets a discovery. The order of announcements, tutorial steps and input holds
 * matters, because receivers of an event can change the tutorial's state.
 */
namespace RibbonRoom;

using UpdateType = ItemController.PositionUpdateType;

// What the game makes of an arrival: it is announced, and may be the first of its kind.
public partial class BoardController
{
    /// <summary>
    /// A missing, locked or gem-inactive collection gives false, as does an event board.
    /// </summary>
    public bool IsWorthGreeting(ItemController item) =>
        !IsEventBoard
        && ItemCollection is { IsUnlocked: true, GemActive: true }
        && ItemCollection.IsInCollection(item.Entity.ToItemInfo().AsDefined());

    /// <summary>The words begin above the discovery, so that the player sees it.</summary>
    public void Greet(ItemController item, bool tutorialActive) =>
        WarningTextFactory
            .ThrowWarningBoard(ItemController.WarningType.NEW_ITEM_FOUND, item.Node.WorldPosition + new Vector2(0, 0.56f))
            ?.SetSorting(tutorialActive);

    /// <summary>
    /// Not every arrival has both a start and an end. Thrown items announce both, items that appear
    /// on the spot only the start, gliding items only the end, and loaded or merged items neither.
    /// </summary>
    private static void AnnounceStart(ItemController item, UpdateType type) =>
        EventBus<BoardEvent.BoardItemPositionUpdateStart>.Raise(new(item, type));

    private static void AnnounceEnd(ItemController item, UpdateType type) =>
        EventBus<BoardEvent.BoardItemPositionUpdate>.Raise(new(item, type));

    /// <param name="isDiscovery">The player is told as it lands.</param>
    private void ComeToRest(ItemController item, BoardPosition place, ItemOrigin arrival, bool isDiscovery)
    {
        if (arrival == ItemOrigin.Merged)
        {
            PopUp(item, () =>
            {
                // Raised before the greeting. The item may have left the board by then, which is
                // why IsOnBoard is checked afterwards.
                EventBus<BoardEvent.MergeCompleted>.Raise(new(item));
                if (isDiscovery && item.IsOnBoard)
                    Greet(item, ActiveIndex != TutorialIndex.None);
            });
            return;
        }
        // Holds the item back while it arrives. A new branch below must also reach FreeToPlay,
        // directly or through Land.
        item.ItemRuntimeData.SpawnLock = true;
        item.ArrangeSorting(moveToFront: true);
        item.SetColliderState(false);
        switch (arrival)
        {
            case ItemOrigin.Loaded:
                // CreateItemController makes views with scale 0, so without this a loaded item
                // would stay invisible. It is not greeted, even if it is a discovery.
                item.SetScale(1);
                FreeToPlay(item);
                break;
            case ItemOrigin.FromBubble or ItemOrigin.Unpacked:
                item.Appear();
                if (arrival == ItemOrigin.Unpacked)
                    Select(place);
                Land(item, isDiscovery);
                AnnounceStart(item, UpdateType.SPAWN);
                LightDoneableCells();
                break;
            case ItemOrigin.FromSpawner or ItemOrigin.FromBox or ItemOrigin.BesideMerge or ItemOrigin.Upgraded or ItemOrigin.CutOff:
                // Finished before Fly reads IsBoardLessonDue, so that Fly sees the tutorial as it
                // is after this step.
                if (IsStepActive(TutorialIndex.OpenFirstBox))
                    FinishStep(TutorialIndex.OpenFirstBox);
                Fly(item, place, UpdateType.SPAWN, isDiscovery);
                break;
            case ItemOrigin.FromBag or ItemOrigin.FromBin or ItemOrigin.Won:
                // Fly releases them again when the item lands, because its type is
                // PANEL_ANIMATION.
                BlockAutoSpawners();
                item.SetScale(1);
                Fly(item, place, UpdateType.PANEL_ANIMATION, isDiscovery);
                break;
            case ItemOrigin.Swapped or ItemOrigin.SteppedAside:
                item.ItemRuntimeData.ClickDownLock = true;
                Glide(item, MiscSwapPlacementAnim, () =>
                {
                    // The swapped item is selected only after its glide, whereas one that stepped
                    // aside is not selected at all.
                    if (arrival == ItemOrigin.Swapped)
                        SelectAfterLanding(place);
                    Land(item, isDiscovery);
                    AnnounceEnd(item, UpdateType.SWAP);
                });
                break;
            default:
                // Scale zero marks a view that was just created. An item that is already visible
                // skips this and only glides.
                if (item.Node.Scale == Vector2.Zero)
                    item.Appear();
                if (arrival == ItemOrigin.Moved)
                    Select(place);
                Glide(item, MiscMovePlacementAnim, () =>
                {
                    Land(item, isDiscovery);
                    AnnounceEnd(item, UpdateType.MOVE);
                });
                break;
        }
    }

    /// <summary>Throws the item to its cell. If a lesson follows, the player waits for that.</summary>
    private void Fly(ItemController item, BoardPosition place, UpdateType type, bool isDiscovery)
    {
        // The announcement may end an open step, and what follows that comes anyway.
        var isLessonDue = TutorialController.IsBoardLessonDue;
        AnnounceStart(item, type);
        // The hold is released by the last callback given to Throw, separately from the landing
        // action. Without a lesson there is nothing to release.
        var hold = isLessonDue ? ScreenInput.Hold(this) : null;
        Throw(
            item,
            place.Cell,
            () =>
            {
                // Passes on the value from before the throw, so the greeting is sorted for the
                // tutorial even if no step is active on landing.
                Land(item, isDiscovery, isLessonDue);
                item.ItemParticleController.TryCreateLastLevelShiningParticle();
                // Without a sell button the spawners are released as well; only an undo that is up
                // keeps them blocked here.
                if (type == UpdateType.PANEL_ANIMATION && SellButtonController?.IsUndoUp() != true)
                    ReleaseAutoSpawners();
                AnnounceEnd(item, type);
            },
            () => hold?.Dispose()
        );
    }

    private void Land(ItemController item, bool isDiscovery, bool isLessonDue = false)
    {
        if (isDiscovery)
            Greet(item, isLessonDue || ActiveIndex != TutorialIndex.None);
        FreeToPlay(item);
    }
}
