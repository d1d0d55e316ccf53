namespace RibbonRoom;

// The board's side of a booster: it offers the targets, starts the flight, and changes the item when the booster hits.
public partial class BoardController
    : IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<BoardEvents.BoosterAnimationCompleted>
{
    public BoosterAnimationController BoosterAnimationController = null!;

    private InputBlock? _boosterInputBlock;

    private static int SplitPieceCount => Balance.BalanceBoosterConfig.AxeSplitCount >= 3 ? 3 : 2;

    public void OnEvent(BoardEvents.BoosterTargetingChanged e)
    {
        SelectedPosition?.Cell.SetSelectionFrameShown(!e.IsChoosingTarget && SelectedPosition.Item != null);
        foreach (var item in Items)
            item.OnBoosterTargetingChanged(e);
    }

    /// <summary>The player has chosen the booster's target.</summary>
    public void UseBooster(BoosterButton button, BoosterEntity entity, ItemController target)
    {
        // A lesson goes on when the tool has done its work. Otherwise only the target waits for it.
        if (ActiveTutorialStepConfig != null)
            ScreenInput.Block(ref _boosterInputBlock, this);
        var booster = button.BoosterItemData;
        var possible = target.IsOnBoard && (booster is not SplitBoosterData || CanSplit(target));
        if (possible)
        {
            // The first use is free.
            if (!IsEventBoard && !IsTutorialStepDone(booster.TargetTutorialStep))
                entity.BoosterCount++;
            FinishTutorialStep(booster.TargetTutorialStep);
            Select(target.GetPosition());

            // The cells that the pieces need must still be free when the axe hits.
            if (booster is SplitBoosterData)
                BlockAutoSpawners();
        }
        BoosterTargetPopup.ClosePopup(isBoosterUsed: true);
        AllowItemInteraction();
        if (possible)
        {
            target.DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.NONCLICKABLE);
            BoosterAnimationController.StartBoosterAnimation(button, target);
        }
        else
            EventBus<BoardEvents.BoosterAnimationCompleted>.Raise(new());
    }

    public void OnEvent(BoardEvents.BoosterAnimationCompleted e)
    {
        _boosterInputBlock?.Dispose();
        UnblockAutoSpawners();
        // An open popup, or a further booster, has a say in what may be touched.
        if (!PopupManager.IsAnyPopupActive())
            AllowItemInteraction();
        UpdateUnopenedChestMarks();
    }

    private void AllowItemInteraction()
    {
        foreach (var item in Items)
            item.DraggableItem.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
    }

    public bool CanSplit(ItemController item) => item.Entity.Level > 1 && GetFreePositions().Count() >= SplitPieceCount - 1;

    public void PopBubbleWithDart(ItemController item)
    {
        item.RemoveBubble("dart");
        Save();
    }

    public void SkipChargingWithCharger(ItemController item)
    {
        item.SkipCharging();
        Save();
    }

    public void UpgradeItemWithWand(ItemController item)
    {
        var cell = item.Entity.BoardIndex;
        if (FindItemData(item.Entity.SetID, item.Entity.Level + 1) is not { } data)
            return;
        DestroyItemAt(cell);
        if (AddItem(ItemEntityFactory.Create(data.ToItemInfo().ToSavedItemInfo(), "booster_2", cell), ItemOrigin.Upgraded) is { } upgraded)
            MergeParticleController.PlayMergeBurst(upgraded);
        Save();
    }

    /// <summary>The pieces appear and are saved together, so that no save holds only some of them.</summary>
    public void SplitItemWithScissors(ItemController item)
    {
        var from = item.GetPosition();
        if (!CanSplit(item) || FindItemData(item.Entity.SetID, item.Entity.Level - 1) is not { } data)
            return;
        DestroyItemAt(from.Coordinate);
        foreach (var cell in GetFreeCoordinatesByDistance(from.Coordinate).Take(SplitPieceCount))
            AddItem(ItemEntityFactory.Create(data.ToItemInfo().ToSavedItemInfo(), "booster_1", cell), ItemOrigin.CutOff, from.Cell.Node);
        Save();
    }
}
