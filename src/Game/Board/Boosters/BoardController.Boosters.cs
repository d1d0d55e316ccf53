namespace RibbonRoom;

// The board's part in using a booster: starts the booster's flight, and changes the item when the booster hits it.
public partial class BoardController
    : IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<BoardEvents.BoosterAnimationCompleted>
{
    public BoosterAnimationController BoosterAnimationController = null!;

    private InputBlock? _boosterInputBlock;

    private static int ItemCountAfterSplit => Balance.BoostersConfig.AxeSplitCount >= 3 ? 3 : 2;

    public void OnEvent(BoardEvents.BoosterTargetingChanged e)
    {
        SelectedPosition?.Cell.SetSelectionFrameShown(!e.IsChoosingTarget && SelectedPosition.Item != null);
        foreach (var item in Items)
            item.OnBoosterTargetingChanged(e);
    }

    /// <summary>Uses the booster on the item that the player has chosen.</summary>
    public void UseBooster(BoosterButton button, BoosterEntity entity, ItemController target)
    {
        // During a tutorial, all input is blocked until the booster has hit. Otherwise only the target is blocked.
        if (ActiveTutorialStepConfig != null)
            ScreenInput.Block(ref _boosterInputBlock, this);
        var booster = button.BoosterData;
        var canBeUsed = target.IsOnBoard && (booster is not SplitItemBoosterData || CanSplit(target));
        if (!canBeUsed)
        {
            CancelBoosterUse();
            return;
        }

        var isFreeUse = !IsEventBoard && !IsTutorialStepDone(booster.TargetTutorialStep);
        if (isFreeUse)
            AddBoosterForFreeUse(entity);
        FinishMainBoardTutorialStep(booster.TargetTutorialStep);
        SelectPosition(target.GetBoardPosition());

        // Keeps auto spawners from filling the cells that the split items need.
        if (booster is SplitItemBoosterData)
            BlockAutoSpawners();
        BoosterTargetPopup.ClosePopup(isBoosterUsed: true);
        AllowInteractionWithItems();
        target.DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.NONCLICKABLE);
        BoosterAnimationController.QueueBoosterAnimation(button, target);
    }

    /// <summary>Ends the use of a booster without an animation. The event for the end of the animation unblocks the input.</summary>
    private void CancelBoosterUse()
    {
        BoosterTargetPopup.ClosePopup(isBoosterUsed: true);
        AllowInteractionWithItems();
        EventBus<BoardEvents.BoosterAnimationCompleted>.Raise(new());
    }

    /// <summary>Adds one booster for a free use. It is spent again when the tool hits the target.</summary>
    private static void AddBoosterForFreeUse(BoosterEntity entity) => entity.BoosterCount++;

    public void OnEvent(BoardEvents.BoosterAnimationCompleted e)
    {
        _boosterInputBlock?.Dispose();
        UnblockAutoSpawners();
        // An open popup decides itself which items can be clicked.
        if (!PopupManager.IsAnyPopupActive())
            AllowInteractionWithItems();
        UpdateUnopenedChestMarks();
    }

    private void AllowInteractionWithItems()
    {
        foreach (var item in Items)
            item.DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
    }

    public bool CanSplit(ItemController item) => item.Entity.Level > 1 && GetFreePositions().Count() >= ItemCountAfterSplit - 1;

    public void PopBubbleWithDart(ItemController item)
    {
        item.RemoveBubble("dart");
        SavePlayerData();
    }

    public void SkipChargingWithCharger(ItemController item)
    {
        item.SkipCharging();
        SavePlayerData();
    }

    public void UpgradeItemWithWand(ItemController item)
    {
        var cell = item.Entity.BoardIndex;
        var nextLevelData = FindItemData(item.Entity.SetID, item.Entity.Level + 1);
        if (nextLevelData == null)
            return;
        DestroyItemAt(cell);
        var upgradedEntity = ItemEntityFactory.Create(nextLevelData.ToItemInfo().ToSavedItemInfo(), "booster_2", cell);
        var upgradedItem = AddItem(upgradedEntity, ItemOrigin.Upgraded);
        if (upgradedItem != null)
            MergeParticleController.PlayMergeBurst(upgradedItem);
        SavePlayerData();
    }

    /// <summary>
    /// Replaces the item with several items of the level below. They are saved together, so that no save contains only some of them.
    /// </summary>
    public void SplitItemWithScissors(ItemController item)
    {
        if (!CanSplit(item))
            return;
        var pieceData = FindItemData(item.Entity.SetID, item.Entity.Level - 1);
        if (pieceData == null)
            return;
        var position = item.GetBoardPosition();
        DestroyItemAt(position.Coordinate);
        var pieceCells = GetFreeCoordinatesNearestFirst(position.Coordinate).Take(ItemCountAfterSplit);
        foreach (var cell in pieceCells)
        {
            var pieceEntity = ItemEntityFactory.Create(pieceData.ToItemInfo().ToSavedItemInfo(), "booster_1", cell);
            AddItem(pieceEntity, ItemOrigin.CutOff, position.Cell.Node);
        }
        SavePlayerData();
    }
}
