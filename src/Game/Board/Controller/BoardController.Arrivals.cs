namespace RibbonRoom;

using UpdateType = ItemController.PositionUpdateType;

// What the game makes of an arrival: it is announced, may open a lesson, and may be the first of its kind.
public partial class BoardController
{
    public bool IsWorthGreeting(ItemController item) =>
        !IsEventBoard
        && ItemCollection is { IsUnlocked: true, GemActive: true }
        && ItemCollection.IsInCollection(item.Entity.ToItemInfo().AsDefined());

    /// <summary>The words begin above the discovery, so that the player sees it.</summary>
    public void Greet(ItemController item, bool tutorialActive) =>
        WarningTextFactory
            .ThrowWarningBoard(ItemController.WarningType.NEW_ITEM_FOUND, item.Node.WorldPosition + new Vector2(0, 0.56f))
            ?.SetSorting(tutorialActive);

    private static void AnnounceStart(ItemController item, UpdateType type) =>
        EventBus<BoardEvent.BoardItemPositionUpdateStart>.Raise(new(item, type));

    private static void AnnounceEnd(ItemController item, UpdateType type) =>
        EventBus<BoardEvent.BoardItemPositionUpdate>.Raise(new(item, type));

    /// <param name="isDiscovery">The player is told as it lands.</param>
    private void ComeToRest(ItemController item, BoardPosition place, Arrival arrival, bool isDiscovery)
    {
        if (arrival == Arrival.Merged)
        {
            PopUp(item, () =>
            {
                EventBus<BoardEvent.MergeCompleted>.Raise(new(item));
                if (isDiscovery && item.IsOnBoard)
                    Greet(item, ActiveIndex != TutorialIndex.None);
            });
            return;
        }
        item.ItemRuntimeData.SpawnLock = true;
        item.ArrangeSorting(moveToFront: true);
        item.SetColliderState(false);
        switch (arrival)
        {
            case Arrival.Loaded:
                item.SetScale(1);
                FreeToPlay(item);
                break;
            case Arrival.FromBubble or Arrival.Unpacked:
                item.Appear();
                if (arrival == Arrival.Unpacked)
                    Select(place);
                Land(item, isDiscovery);
                AnnounceStart(item, UpdateType.SPAWN);
                LightDoneableCells();
                break;
            case Arrival.FromSpawner or Arrival.FromBox or Arrival.BesideMerge or Arrival.Upgraded or Arrival.CutOff:
                if (IsStepActive(TutorialIndex.OpenFirstBox))
                    FinishStep(TutorialIndex.OpenFirstBox);
                SkipKnownTotes(item);
                Fly(item, place, UpdateType.SPAWN, FindSpawnStep(item, arrival), isDiscovery);
                break;
            case Arrival.FromBag or Arrival.FromBin or Arrival.Won:
                BlockAutoSpawners();
                item.SetScale(1);
                Fly(item, place, UpdateType.PANEL_ANIMATION, FindPanelStep(item), isDiscovery);
                break;
            case Arrival.Swapped or Arrival.SteppedAside:
                item.ItemRuntimeData.ClickDownLock = true;
                Glide(item, MiscSwapPlacementAnim, () =>
                {
                    if (arrival == Arrival.Swapped)
                        SelectAfterLanding(place);
                    Land(item, isDiscovery);
                    AnnounceEnd(item, UpdateType.SWAP);
                });
                break;
            default:
                if (item.Node.Scale == Vector2.Zero)
                    item.Appear();
                if (arrival == Arrival.Moved)
                    Select(place);
                Glide(item, MiscMovePlacementAnim, () =>
                {
                    Land(item, isDiscovery);
                    AnnounceEnd(item, UpdateType.MOVE);
                });
                break;
        }
    }

    /// <summary>Throws the item to its cell. If it is to open a lesson at once, the player waits for that.</summary>
    private void Fly(ItemController item, BoardPosition place, UpdateType type, TutorialIndex step, bool isDiscovery)
    {
        AnnounceStart(item, type);
        var hold = step != TutorialIndex.None && !TutorialController.MustWait(step) ? ScreenInput.Hold(this) : null;
        Throw(
            item,
            place.Cell,
            () =>
            {
                Land(item, isDiscovery, step);
                item.ItemParticleController.TryCreateLastLevelShiningParticle();
                if (type == UpdateType.PANEL_ANIMATION && SellButtonController?.IsUndoUp() != true)
                    ReleaseAutoSpawners();
                AnnounceEnd(item, type);
                if (step != TutorialIndex.None)
                    BeginArrivalStep(step, item);
            },
            () => hold?.Dispose()
        );
    }

    /// <param name="step">The lesson that follows.</param>
    private void Land(ItemController item, bool isDiscovery, TutorialIndex step = TutorialIndex.None)
    {
        if (isDiscovery)
            Greet(item, step != TutorialIndex.None || ActiveIndex != TutorialIndex.None);
        FreeToPlay(item);
    }
}
