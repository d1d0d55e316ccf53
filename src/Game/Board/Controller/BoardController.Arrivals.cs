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

    private void BringIn(Newcomer newcomer)
    {
        switch (newcomer.Arrival)
        {
            case Arrival.Loaded:
                newcomer.Item.SetScale(1);
                FreeToPlay(newcomer.Item);
                break;
            case Arrival.AtOnce:
                ArriveAtOnce(newcomer);
                break;
            case Arrival.Thrown or Arrival.CutOff:
                ThrowIn(newcomer);
                break;
            case Arrival.FromPanel:
                FlyInFromPanel(newcomer);
                break;
            case Arrival.Swapped:
                GlideInSwap(newcomer);
                break;
            default:
                GlideIn(newcomer);
                break;
        }
    }

    private void ArriveAtOnce(Newcomer newcomer)
    {
        newcomer.Item.Appear();
        Select(newcomer.Selected);
        Land(newcomer);
        AnnounceStart(newcomer.Item, UpdateType.SPAWN);
        LightDoneableCells();
    }

    private void Land(Newcomer newcomer)
    {
        GreetDiscovery(newcomer.Origin);
        FreeToPlay(newcomer.Item);
    }

    private void ThrowIn(Newcomer newcomer)
    {
        var item = newcomer.Item;
        if (IsStepActive(TutorialIndex.OpenFirstBox))
            FinishStep(TutorialIndex.OpenFirstBox);
        SkipKnownTotes(item);
        Fly(newcomer, UpdateType.SPAWN, FindSpawnStep(item, newcomer.Arrival), () =>
        {
            AnnounceEnd(item, UpdateType.SPAWN);
            if (!item.Entity.IsBubbled)
                SelectAfterLanding(newcomer.Selected);
        });
    }

    private void FlyInFromPanel(Newcomer newcomer)
    {
        newcomer.Item.SetScale(1);
        Fly(newcomer, UpdateType.PANEL_ANIMATION, FindPanelStep(newcomer.Item), () =>
        {
            if (SellButtonController?.IsUndoUp() != true)
                ReleaseAutoSpawners();
            SelectAfterLanding(newcomer.Selected);
            AnnounceEnd(newcomer.Item, UpdateType.PANEL_ANIMATION);
        });
    }

    /// <summary>Throws the item to its cell. If it is to open a tutorial step at once, the player waits for that.</summary>
    private void Fly(Newcomer newcomer, UpdateType type, TutorialIndex step, Action landed)
    {
        var item = newcomer.Item;
        AnnounceStart(item, type);
        var hold = step != TutorialIndex.None && !TutorialController.MustWait(step) ? ScreenInput.Hold(this) : null;
        if (newcomer.Origin != null)
            newcomer.Origin.TutorialIndex = step != TutorialIndex.None ? step : ActiveIndex;
        Throw(
            item,
            newcomer.Position.Cell,
            () =>
            {
                Land(newcomer);
                item.ItemParticleController.TryCreateLastLevelShiningParticle();
                landed();
                if (step != TutorialIndex.None)
                    BeginArrivalStep(step, item);
            },
            () => hold?.Dispose()
        );
    }

    private void GlideInSwap(Newcomer newcomer)
    {
        newcomer.Item.ItemRuntimeData.ClickDownLock = true;
        Glide(newcomer.Item, MiscSwapPlacementAnim, () =>
        {
            SelectAfterLanding(newcomer.Selected);
            Land(newcomer);
            AnnounceEnd(newcomer.Item, UpdateType.SWAP);
        });
    }

    private void GlideIn(Newcomer newcomer)
    {
        if (newcomer.Item.Node.Scale == Vector2.Zero)
            newcomer.Item.Appear();
        Select(newcomer.Selected);
        Glide(newcomer.Item, MiscMovePlacementAnim, () =>
        {
            Land(newcomer);
            AnnounceEnd(newcomer.Item, UpdateType.MOVE);
        });
    }

    private void GreetDiscovery(ItemOrigin? origin)
    {
        if (origin is { NewItem: true, ItemController: { IsOnBoard: true } item } && IsWorthGreeting(item))
            Greet(item, origin.TutorialActive);
    }

    private sealed record Newcomer(
        ItemController Item,
        BoardPosition Position,
        Arrival Arrival,
        BoardPosition? Selected,
        ItemOrigin? Origin
    );
}
