namespace RibbonRoom;

// Uses boosters, which are tools such as scissors, on the board's items.
public partial class BoardController
    : IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<BoardEvents.BoosterAnimationCompleted>
{
    public BoosterAnimationController BoosterAnimationController = null!;

    private InputBlock? _boosterInputBlock;

    private static int ItemsCreatedPerSplit => Balance.BoostersConfig.AxeSplitCount >= 3 ? 3 : 2;

    public void OnEvent(BoardEvents.BoosterTargetingChanged e) => ShowBoosterTargets(e);

    public void OnEvent(BoardEvents.BoosterAnimationCompleted e) => EndBoosterUse();

    private void ShowBoosterTargets(BoardEvents.BoosterTargetingChanged e)
    {
        SelectedPosition?.Cell.SetSelectionFrameShown(!e.IsChoosingTarget && SelectedPosition.Item != null);
        foreach (var item in Items)
            item.OnBoosterTargetingChanged(e);
    }

    public void UseBooster(BoosterButton button, BoosterEntity entity, ItemController target)
    {
        // During a tutorial, all input is blocked until the booster has hit the item.
        if (ActiveTutorialStepConfig != null)
            InputBlocker.Block(ref _boosterInputBlock, this);
        var booster = button.BoosterData;
        var canBeUsed = target.IsOnBoard && (booster is not SplitItemBoosterData || CanSplitItem(target));
        if (!canBeUsed)
        {
            CancelBoosterUseAndUnblockInput();
            return;
        }

        var isFreeUse = !IsEventBoard && !IsTutorialStepDone(booster.TargetTutorialStep);
        if (isFreeUse)
            AddBoosterForFreeUse(entity);
        NotifyTutorialThatStepIsDone(booster.TargetTutorialStep);
        SelectPosition(target.GetBoardPosition());

        // Splitting an item needs free cells, so auto spawners must not fill them before the item is split.
        if (booster is SplitItemBoosterData)
            BlockAutoSpawners();
        BoosterTargetPopup.ClosePopup(isBoosterUsed: true);
        AllowInteractionWithItems();
        target.PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.NONCLICKABLE);
        BoosterAnimationController.QueueBoosterAnimation(button, target);
    }

    /// <summary>
    /// Ends the use of a booster without an animation. Also raises the event for the end of the animation, because its handler unblocks the
    /// input.
    /// </summary>
    private void CancelBoosterUseAndUnblockInput()
    {
        BoosterTargetPopup.ClosePopup(isBoosterUsed: true);
        AllowInteractionWithItems();
        EventBus<BoardEvents.BoosterAnimationCompleted>.Raise(new());
    }

    /// <summary>Adds one booster, so that this use is free: the added booster is spent when the tool hits the item.</summary>
    private static void AddBoosterForFreeUse(BoosterEntity entity) => entity.BoosterCount++;

    private void EndBoosterUse()
    {
        _boosterInputBlock?.Dispose();
        UnblockAutoSpawners();
        // An open popup decides which items can be clicked, so this is not changed here.
        if (!PopupManager.IsAnyPopupActive())
            AllowInteractionWithItems();
        UpdateUnopenedChestMarks();
    }

    private void AllowInteractionWithItems()
    {
        foreach (var item in Items)
            item.PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.ACTIVE);
    }

    public bool CanSplitItem(ItemController item) => item.Entity.Level > 1 && GetFreePositions().Count() >= ItemsCreatedPerSplit - 1;

    /// <summary>Replaces the saved item with the next level of its set.</summary>
    /// <returns>Shows the change. Null if nothing was changed.</returns>
    public Action? UpgradeItemWithWand(ItemController item)
    {
        if (FindItemData(item.Entity.SetID, item.Entity.Level + 1) is not { } nextLevelData)
            return null;
        var position = item.GetBoardPosition();
        BoardPositionEntity.SetItems(
            (position.SavedPosition, ItemEntityFactory.Create(nextLevelData.ToItemInfo().ToSavedItem(), "booster_2"))
        );
        return () =>
        {
            RemoveItemView(position);
            if (ShowSavedItem(position, ItemOrigin.Upgraded) is { } upgradedItem)
                FollowUp.Run(() => MergeParticleController.PlayMergeBurst(upgradedItem));
            SavePlayerData();
        };
    }

    /// <summary>Replaces the saved item with several items of the level below.</summary>
    /// <returns>Shows the change. Null if nothing was changed.</returns>
    public Action? SplitItemWithScissors(ItemController item)
    {
        if (!CanSplitItem(item) || FindItemData(item.Entity.SetID, item.Entity.Level - 1) is not { } pieceData)
            return null;
        var position = item.GetBoardPosition();
        List<BoardPosition> piecePositions =
        [
            position,
            .. GetFreeCoordinatesNearestFirst(position.Coordinate).Take(ItemsCreatedPerSplit - 1).Select(cell => GetBoardPosition(cell)!),
        ];
        BoardPositionEntity.SetItems([.. piecePositions.Select(piece => (piece.SavedPosition, CreatePiece()))]);
        return () =>
        {
            RemoveItemView(position);
            foreach (var piecePosition in piecePositions)
                ShowSavedItem(piecePosition, ItemOrigin.CutOff, position.Cell.Node);
            SavePlayerData();
        };

        ItemEntity? CreatePiece() => ItemEntityFactory.Create(pieceData.ToItemInfo().ToSavedItem(), "booster_1");
    }
}
