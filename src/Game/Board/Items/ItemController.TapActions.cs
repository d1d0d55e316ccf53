namespace RibbonRoom;

public partial class ItemController
{
    public override void OnTapped(bool isUnlocked)
    {
        if (isUnlocked)
            EventBus<ItemClicked>.Raise(new(PointerInput));
        else
            EventBus<LockedItemClicked>.Raise(new(PointerInput, PointerInput.CurrentInteractionStatus));
    }

    public void OnItemClicked()
    {
        var wasSelectedBefore = IsSelected;
        RespondToClick();
        if (!wasSelectedBefore)
            return;
        if (!Entity.IsBubbled)
        {
            UseItem();
            return;
        }
        // An item in a bubble cannot be used. The info area has the buttons that remove the bubble.
        Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons();
        if (SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE)
            ShowWarning(BoardWarningType.BUBBLE);
    }

    public override bool OnLockedItemClicked()
    {
        if (PointerInput.CurrentInteractionStatus == ItemPointerInput.InteractionStatus.NONCLICKABLE)
            ShowBoosterNotUsableWarning();
        var selects = base.OnLockedItemClicked();
        if (selects && IsSelected && Entity.IsJelly)
            Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons();
        return selects;
    }

    protected override void RespondToClick()
    {
        base.RespondToClick();
        ShowItemWantedByMachine();
    }

    private void UseItem()
    {
        if (ItemsOfFeaturesWithoutConfig.FindItemSet(Entity.SetID) != null)
            return;
        switch (Data)
        {
            case EventCurrencyBoardItem:
                Board.CurrencyCollector.CollectEventCurrency(this);
                break;
            case CollectableBoardItem collectable:
                Board.CurrencyCollector.CollectCurrencyItem(this, collectable);
                break;
            case PickBoxBoardItem:
                PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(this));
                break;
            case DailyChallengePickBoxBoardItem:
                if (CurrentGame.Features?.GetHandler<DailyChallengeDayHandler>(Data.FeatureID) != null)
                    PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(this));
                break;
            default:
                Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons();
                UseSpawnerOrMachine();
                break;
        }
    }

    private void UseSpawnerOrMachine()
    {
        var freeCells = Board.Grid.GetFreeCoordinatesNearestFirst(Entity.BoardIndex);
        var isBoardFull = freeCells.Count == 0;
        switch (Data)
        {
            case ChargeableBoardItem when ActiveTutorialStepConfig == null:
                ShowNeedsChargeWarning();
                break;
            case AutoSpawnerBoardItem when isBoardFull || !CurrentGame.Balance.ItemSetsConfigOfShownBoard.UseVariantItemDictionary:
                break;
            case RechargingSpawnerBoardItem when Entity.SpawnerState == SpawnerState.NO_CAPACITY:
                ShowWarning(BoardWarningType.RECHARGING);
                break;
            case RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem or TaskSupportChestBoardItem when !isBoardFull:
                SpawnItemOnTap(freeCells[0]);
                break;
            case ChestBoardItem when isBoardFull && Entity.ChestState == ChestState.WAITING:
                Board.ScreenParts.SelectedItemInfoController?.StartUnlockingChest(Board);
                break;
            case RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem when isBoardFull:
                Board.Tutorial.FinishSpawnerTutorial(Data);
                ShowWarning(BoardWarningType.BOARD_FULL);
                break;
        }
    }

    private void SpawnItemOnTap(Coordinate targetCoordinate)
    {
        var usesEnergy = NeedsEnergyToSpawn();
        if (usesEnergy)
            Board.Session.EnergyMultiplierHandler.LowerMultiplierIfUnaffordable(Entity.SetID, Board.IsEventBoard);
        var fullCost = TapCost.FullEnergy;
        var paidCost = usesEnergy ? fullCost : 0;
        Action? showSpawn = null;
        var isPaid = CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (!TryPayForSpawn(paidCost))
                return false;
            showSpawn = Board.ItemSpawner.SpawnItemInSave(this, targetCoordinate, paidCost);
            return true;
        });
        if (!isPaid)
        {
            Board.Tutorial.FinishSpawnerTutorial(Data);
            if (IsEnergyTooLow(paidCost))
                OutOfEnergyBannerPopup.Open();
            return;
        }

        // The spawn may destroy this spawner, so everything that is needed after it is read now.
        var board = Board;
        var tapBeforeSpawn = new SpawnerTap(usesEnergy, fullCost, Entity.ToItemInfo(), Entity.BoardIndex);
        showSpawn!();
        if (!board.IsEventBoard)
            board.Session.Features.NotifyOfSpawnerTap(tapBeforeSpawn);
    }

    private void ShowNeedsChargeWarning()
    {
        var options = WarningText.Options.Default;
        options.FitsSizeToText = true;
        Board.WarningTextPresenter.ShowWithOptions(Node.WorldPosition, Localizer.Instance.GetDragWarningText(Entity.SetID), options);
    }

    private void ShowBoosterNotUsableWarning()
    {
        if (!ItemRuntimeData.IsBoosterTargetingActive || ItemRuntimeData.TargetingBooster is not { } booster)
            return;
        var options = WarningText.Options.Default;
        var text = booster.GetNotUsableWarning();
        if (booster is PopBubbleBoosterData && Entity.IsSpecialTaskItem(Board.BoardData))
        {
            text = booster.GetNotUsableWarning(PopBubbleBoosterData.SpecialTaskWarningTextKeySuffix);
            options.WrapsText = true;
            options.Size = options.Size with { X = 400 };
        }
        Board.WarningTextPresenter.ShowWithOptions(Node.WorldPosition, text, options);
    }
}
