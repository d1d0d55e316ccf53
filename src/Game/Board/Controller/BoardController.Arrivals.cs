namespace VevazAzovaz.Board;

using UpdateType = ItemController.PositionUpdateType;

// The ways in which an item comes to rest on its cell. It is locked on the way and freed when it lands.
public partial class BoardController
{
    /// <summary>The two halves of the flight of a new item, which the placement animation tunes to the distance.</summary>
    public AnimationLoop SpawnLoop1 = null!;
    public AnimationLoop SpawnLoop2 = null!;

    /// <summary>How high, in cells, a thrown item rises above its path, and how high it bounces.</summary>
    public float ThrowHeight = 0.55f;
    public float BounceHeight = 0.09f;

    public DoMove MiscMovePlacementAnim = null!;
    public DoMove MiscSwapPlacementAnim = null!;

    public bool IsCreateNewFoundText(ItemController item) =>
        !IsEventBoard
        && ItemCollection is { IsUnlocked: true, GemActive: true }
        && ItemCollection.IsInCollection(item.Entity.ToItemInfo(true));

    public void CreateNewItemText(ItemController item, bool tutorialActive) =>
        WarningTextFactory
            .ThrowWarningBoard(ItemController.WarningType.NEW_ITEM_FOUND, item.Node.WorldPosition)
            ?.SetSorting(tutorialActive);

    private static void AnnounceStart(ItemController item, UpdateType type) =>
        EventBus<BoardEvent.BoardItemPositionUpdateStart>.Raise(new(item, type));

    private static void AnnounceEnd(ItemController item, UpdateType type, ItemCreationHandler? creation = null) =>
        EventBus<BoardEvent.BoardItemPositionUpdate>.Raise(new(item, type, creation));

    private static void ArriveAtStart(ItemController item)
    {
        item.SetScale(1);
        SpawnAnimationComplete(item);
    }

    private static void SpawnAnimationComplete(ItemController item)
    {
        item.ItemRuntimeData.SpawnAnimating = false;
        item.ItemRuntimeData.ClickDownLock = false;
        item.ArrangeSorting(false);
        item.ArrangeInitializationSortingStatus(true);
    }

    private void ArriveAtOnce(Arrival arrival)
    {
        arrival.Item.Appear();
        Select(arrival.Selected);
        Land(arrival);
        AnnounceStart(arrival.Item, UpdateType.SPAWN);
        ArrangeCells();
    }

    private void Land(Arrival arrival)
    {
        TryCreateNewItemFloatOnSetAnimation(arrival.Creation);
        SpawnAnimationComplete(arrival.Item);
    }

    private void SpawnItemAnimation(Arrival arrival, bool boosterSplit)
    {
        var item = arrival.Item;
        if (IsStepActive(30))
            TriggerStep(30, false);
        var step = GetSpawnItemTutorialIndex(item, boosterSplit, IsCellUnAvailable(), WillStep115Open(item));
        Fly(arrival, UpdateType.SPAWN, step, () =>
        {
            AnnounceEnd(item, UpdateType.SPAWN, arrival.Creation);
            if (!item.Entity.IsBubbled)
                SelectAfterLanding(arrival.Selected);
        });
    }

    private void PanelItemAnimation(Arrival arrival)
    {
        EventBus<HapticEvent.PlayHaptic>.Raise(new(CustomHapticController.Haptics.DropBoardFromRewardArea));
        arrival.Item.SetScale(1);
        Fly(arrival, UpdateType.PANEL_ANIMATION, GetPanelItemTutorialIndex(arrival.Item, IsCellUnAvailable()), () =>
        {
            if (SellButtonController?.IsUndoUp() != true)
                ReleaseAutoSpawners();
            SelectAfterLanding(arrival.Selected);
            AnnounceEnd(arrival.Item, UpdateType.PANEL_ANIMATION);
        });
    }

    /// <summary>Throws the item to its cell. If it is to open a tutorial step, the player waits for that.</summary>
    private void Fly(Arrival arrival, UpdateType type, int step, Action landed)
    {
        var item = arrival.Item;
        item.ItemRuntimeData.SpawnAnimating = true;
        AnnounceStart(item, type);
        var hold = step > 0 ? ScreenInput.Hold(this) : null;
        if (arrival.Creation != null)
            arrival.Creation.TutorialIndex = step > 0 ? (TutorialIndex)step : ActiveIndex;
        var flight = BoardPlacementAnimation.Get(item, arrival.Cell);
        var airborne = SpawnLoop1.GetAnimationItem<AnimationItem>("projectile")!.Duration;
        item.ItemRuntimeData.PanelSpawnSequence = flight
            .Insert(0, item.Hop(ThrowHeight, airborne))
            .Insert(airborne, item.Hop(BounceHeight, flight.Duration - airborne))
            .InsertCallback(airborne, () => item.ItemIcon.Squash(item.RestScale))
            .OnComplete(() =>
            {
                item.SetScale(1);
                item.Node.WorldPosition = arrival.Cell.Node.WorldPosition;
                Land(arrival);
                item.ItemParticleController.TryCreateLastLevelShiningParticle();
                landed();
                if (step > 0)
                    TriggerArrivalStep(step, item);
            })
            .OnKill(() =>
            {
                item.Node.Pivot = new Vector2(0.5f);
                hold?.Dispose();
            });
    }

    private void SwapItemAnimation(Arrival arrival)
    {
        arrival.Item.ItemRuntimeData.ClickDownLock = true;
        Glide(arrival.Item, MiscSwapPlacementAnim, () =>
        {
            SelectAfterLanding(arrival.Selected);
            Land(arrival);
            AnnounceEnd(arrival.Item, UpdateType.SWAP);
        });
    }

    private void MoveItemAnimation(Arrival arrival)
    {
        if (arrival.Item.Node.Scale == Vector2.Zero)
            arrival.Item.Appear();
        Select(arrival.Selected);
        Glide(arrival.Item, MiscMovePlacementAnim, () =>
        {
            Land(arrival);
            AnnounceEnd(arrival.Item, UpdateType.MOVE);
        });
    }

    private static void Glide(ItemController item, DoMove step, Action landed) =>
        item.ItemRuntimeData.PanelSpawnSequence = step.GetTween(item.Node, item.ItemRuntimeData.PreviousPosition)
            .OnComplete(() =>
            {
                item.ItemIcon.Squash(item.RestScale);
                landed();
            });

    private void TryCreateNewItemFloatOnSetAnimation(ItemCreationHandler? creation)
    {
        if (creation is { NewItem: true, ItemController: { IsOnBoard: true } item } && IsCreateNewFoundText(item))
            CreateNewItemText(item, creation.TutorialActive);
    }

    private sealed record Arrival(ItemController Item, CellController Cell, BoardPosition? Selected, ItemCreationHandler? Creation);
}
