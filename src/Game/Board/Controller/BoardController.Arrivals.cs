namespace RibbonRoom.Board;

using UpdateType = ItemController.PositionUpdateType;

// What the game makes of an arrival: it is announced, may open a lesson, and may be the first of its kind.
public partial class BoardController
{
    public bool IsCreateNewFoundText(ItemController item) =>
        !IsEventBoard
        && ItemCollection is { IsUnlocked: true, GemActive: true }
        && ItemCollection.IsInCollection(item.Entity.ToItemInfo(convertToSetID: true));

    /// <summary>The words begin above the discovery, so that the player sees it.</summary>
    public void CreateNewItemText(ItemController item, bool tutorialActive) =>
        WarningTextFactory
            .ThrowWarningBoard(ItemController.WarningType.NEW_ITEM_FOUND, item.Node.WorldPosition + new Vector2(0, 0.56f))
            ?.SetSorting(tutorialActive);

    private static void AnnounceStart(ItemController item, UpdateType type) =>
        EventBus<BoardEvent.BoardItemPositionUpdateStart>.Raise(new(item, type));

    private static void AnnounceEnd(ItemController item, UpdateType type, ItemCreationHandler? creation = null) =>
        EventBus<BoardEvent.BoardItemPositionUpdate>.Raise(new(item, type, creation));

    private static void ArriveAtStart(ItemController item)
    {
        item.SetScale(1);
        FreeToPlay(item);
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
        FreeToPlay(arrival.Item);
    }

    private void SpawnItemAnimation(Arrival arrival, bool isPiece)
    {
        var item = arrival.Item;
        if (IsStepActive(TutorialIndex.OpenFirstBox))
            FinishStep(TutorialIndex.OpenFirstBox);
        SkipKnownTotes(item);
        var step = FindSpawnStep(item, isPiece);
        Fly(arrival, UpdateType.SPAWN, step, () =>
        {
            AnnounceEnd(item, UpdateType.SPAWN, arrival.Creation);
            if (!item.Entity.IsBubbled)
                SelectAfterLanding(arrival.Selected);
        });
    }

    private void PanelItemAnimation(Arrival arrival)
    {
        arrival.Item.SetScale(1);
        Fly(arrival, UpdateType.PANEL_ANIMATION, FindPanelStep(arrival.Item), () =>
        {
            if (SellButtonController?.IsUndoUp() != true)
                ReleaseAutoSpawners();
            SelectAfterLanding(arrival.Selected);
            AnnounceEnd(arrival.Item, UpdateType.PANEL_ANIMATION);
        });
    }

    /// <summary>Throws the item to its cell. If it is to open a tutorial step at once, the player waits for that.</summary>
    private void Fly(Arrival arrival, UpdateType type, TutorialIndex step, Action landed)
    {
        var item = arrival.Item;
        AnnounceStart(item, type);
        var hold = step != TutorialIndex.None && !TutorialController.MustWait(step) ? ScreenInput.Hold(this) : null;
        if (arrival.Creation != null)
            arrival.Creation.TutorialIndex = step != TutorialIndex.None ? step : ActiveIndex;
        Throw(
            item,
            arrival.Cell,
            () =>
            {
                Land(arrival);
                item.ItemParticleController.TryCreateLastLevelShiningParticle();
                landed();
                if (step != TutorialIndex.None)
                    TriggerArrivalStep(step, item);
            },
            () => hold?.Dispose()
        );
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

    private void TryCreateNewItemFloatOnSetAnimation(ItemCreationHandler? creation)
    {
        if (creation is { NewItem: true, ItemController: { IsOnBoard: true } item } && IsCreateNewFoundText(item))
            CreateNewItemText(item, creation.TutorialActive);
    }

    private sealed record Arrival(ItemController Item, CellController Cell, BoardPosition? Selected, ItemCreationHandler? Creation);
}
