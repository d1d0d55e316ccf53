namespace RibbonRoom;

// The board's side of a booster: it offers the targets, starts the flight, and changes the item when the booster hits.
public partial class BoardController
    : IEventReceiver<BoardEvent.BoosterPanelStatusChange>,
        IEventReceiver<BoardEvent.BoosterAnimationCompleted>
{
    public BoosterAnimationController BoosterAnimationController = null!;

    private InputBlock? _boosterHold;

    private static int SplitPieceCount => Balance.BalanceBoosterConfig.AxeSplitCount >= 3 ? 3 : 2;

    public void OnEvent(BoardEvent.BoosterPanelStatusChange e)
    {
        SelectedPosition?.Cell.ShowFrame(!e.BoosterActive && SelectedPosition.Item != null);
        foreach (var item in Items)
            item.OnBoosterPanelStatusChange(e);
    }

    /// <summary>The player has chosen the booster's target.</summary>
    public void UseBooster(BoosterItemController button, BoosterEntity entity, ItemController target)
    {
        // A lesson goes on when the tool has done its work. Otherwise only the target waits for it.
        if (ActiveTutorialStepConfig != null)
            ScreenInput.Hold(ref _boosterHold, this);
        var booster = button.BoosterItemData;
        var possible = target.IsOnBoard && (booster is not SplitBoosterData || CanSplit(target));
        if (possible)
        {
            // The first use is free.
            if (!IsEventBoard && !IsStepDone(booster.TargetStep))
                entity.BoosterCount++;
            FinishStep(booster.TargetStep);
            Select(target.GetPosition());

            // The cells that the pieces need must still be free when the axe hits.
            if (booster is SplitBoosterData)
                BlockAutoSpawners();
        }
        BoosterActivePopup.PutAway(isBoosterUsed: true);
        FreeItems();
        if (possible)
        {
            target.Movable.SetInteractionStatus(DraggableItem.InteractionStatus.NONCLICKABLE);
            BoosterAnimationController.Play(button, target);
        }
        else
            EventBus<BoardEvent.BoosterAnimationCompleted>.Raise(new());
    }

    public void OnEvent(BoardEvent.BoosterAnimationCompleted e)
    {
        _boosterHold?.Dispose();
        ReleaseAutoSpawners();
        // An open popup, or a further booster, has a say in what may be touched.
        if (!PopupManager.IsAnyPopupActive())
            FreeItems();
        MarkWaitingChests();
    }

    private void FreeItems()
    {
        foreach (var item in Items)
            item.Movable.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
    }

    public bool CanSplit(ItemController item) => item.Entity.Level > 1 && FreePositions().Count() >= SplitPieceCount - 1;

    public void ProcessDart(ItemController item)
    {
        item.RemoveBubble("dart");
        Save();
    }

    public void ProcessCharger(ItemController item)
    {
        item.SkipChargingState();
        Save();
    }

    public void ProcessUpgrade(ItemController item)
    {
        var cell = item.Entity.BoardIndex;
        if (FindItemData(item.Entity.SetID, item.Entity.Level + 1) is not { } data)
            return;
        DestroyItemAt(cell);
        if (Bring(ItemEntityFactory.Make(data.ToItemInfo().AsHeld(), "booster_2", cell), ItemOrigin.Upgraded) is { } upgraded)
            MergeParticleController.CreateAfterMergeParticle(upgraded);
        Save();
    }

    /// <summary>The pieces appear and are saved together, so that no save holds only some of them.</summary>
    public void ProcessSplit(ItemController item)
    {
        var from = item.GetPosition();
        if (!CanSplit(item) || FindItemData(item.Entity.SetID, item.Entity.Level - 1) is not { } data)
            return;
        DestroyItemAt(from.Index);
        foreach (var cell in GetAvailableCellCoordinates(from.Index).Take(SplitPieceCount))
            Bring(ItemEntityFactory.Make(data.ToItemInfo().AsHeld(), "booster_1", cell), ItemOrigin.CutOff, from.Cell.Node);
        Save();
    }
}
