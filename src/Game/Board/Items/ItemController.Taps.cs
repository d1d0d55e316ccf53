/*
 * Handles taps on movable and non-movable items and decides what a tap on a selected item does.
 * Tapped only raises an event; ProcessItemClick and ProcessNonMovableItemClick do the work. For a
 * selected item without a bubble, UseSelected collects it, opens a popup, warns the player or
 * calls Spawn. Spawn pays first, then spawns on the first free cell, and reports the tap if the
 * board is not an event board.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public override void Tapped(bool isMovable)
    {
        if (isMovable)
            EventBus<ItemClick>.Raise(new(Movable));
        else
            EventBus<NonMovableItemClick>.Raise(new(Movable, Movable.GetInteractionStatus));
    }

    public void ProcessItemClick()
    {
        CommonClickArrangement();
        if (!IsSelected)
            return;
        if (!Entity.IsBubbled)
        {
            UseSelected();
            return;
        }
        // What is in a bubble gives nothing yet: the buttons that free it are in the info area.
        Board.InfoAreaController?.ArrangeHighlight();
        if (GameState == SceneController.State.GAMEPLAY_ACTIVE)
            ThrowWarning(WarningType.BUBBLE);
    }

    public override bool ProcessNonMovableItemClick()
    {
        if (Movable.GetInteractionStatus == DraggableItem.InteractionStatus.NONCLICKABLE)
            ThrowBoosterWarning();
        var selects = base.ProcessNonMovableItemClick();
        if (selects && IsSelected && Entity.IsJelly)
            Board.InfoAreaController?.ArrangeHighlight();
        return selects;
    }

    protected override void CommonClickArrangement()
    {
        base.CommonClickArrangement();
        OpenProgressiveDialogue();
    }

    private void UseSelected()
    {
        // A set found in this list makes the tap end here, without highlighting or a warning.
        if (UnavailableFeatureItems.Find(Entity.SetID) != null)
            return;
        // These kinds need no free cell and are finished here; the others go on to the second
        // switch.
        switch (Data)
        {
            case BoardItemEventCurrency:
                Board.CollectEventCurrency(this);
                return;
            case BoardItemCollectable collectable:
                Board.Collect(this, collectable);
                return;
            case BoardItemPickBox:
                PopupManager.Open<ItemPickBoxSelectionPopup>(popup => popup.Initialize(this));
                return;
            case BoardItemDailyChallengePickBox:
                // Without a handler for the item's feature no popup opens, and the tap ends
                // without a message.
                if (CurrentGame.Features?.GetHandler<DailyChallengeDayHandler>(Data.FeatureID) != null)
                    PopupManager.Open<PickChestConceptRewardPickPopup>(popup => popup.Initialize(this));
                return;
        }

        Board.InfoAreaController?.ArrangeHighlight();
        var free = Board.GetAvailableCellCoordinates(Entity.BoardIndex);
        // The first matching case wins, so the order sets the priority. A spawner without capacity
        // on a full board shows RECHARGING, not BOARD_FULL.
        switch (Data)
        {
            case BoardItemChargeable when ActiveTutorialStepConfig == null:
                ThrowDragWarning();
                break;
            // Ends without a warning, even on a full board. An auto spawner that fails both
            // conditions is still tested against the cases below.
            case BoardItemAutoSpawner when free.Count == 0 || !ItemSetConfig.UseVariantItemDictionary:
                break;
            case BoardItemSpawnerData when Entity.SpawnerState == SpawnerState.NO_CAPACITY:
                ThrowWarning(WarningType.RECHARGING);
                break;
            // Must stay above the general case for a full board, which would otherwise answer a
            // waiting chest with BOARD_FULL instead of opening it.
            case BoardItemChestSpawner when free.Count == 0 && Entity.ChestState == ChestState.WAITING:
                Board.InfoAreaController?.OpenChest(Board);
                break;
            case BoardItemSpawnerData or BoardItemChestSpawner or BoardItemPerishableSpawner when free.Count == 0:
                FinishSpawnLesson();
                ThrowWarning(WarningType.BOARD_FULL);
                break;
            case BoardItemSpawnerData
            or BoardItemChestSpawner
            or BoardItemPerishableSpawner
            or BoardItemTaskSupportChest when free.Count > 0:
                Spawn(free[0]);
                break;
        }
    }

    private void Spawn(Coordinate target)
    {
        var usesEnergy = UsesEnergy();
        // Must run before the cost is read, since stepping the multiplier down can change the
        // amount.
        if (usesEnergy)
            Board.EnergyMultiplierHandler.StepDownIfShort(Entity.SetID, Board.IsEventBoard);
        var cost = Board.EnergyMultiplierHandler.GetEnergyConsumeAmount(Entity.SetID, Board.IsEventBoard);
        // An item that uses no energy has a price of 0, but the unreduced cost still goes into the
        // tap report and the check for short energy.
        var price = usesEnergy ? cost : 0;
        if (!TryPay(price))
        {
            FinishSpawnLesson();
            // Payment can fail without a shortage of energy, and then no popup opens.
            if (IsEnergyShort(cost))
                EnergyPrePopup.Open();
            return;
        }

        // The spawn may use the item up.
        var tap = new EnergyConsumeResult(this, usesEnergy, cost, Entity.ToItemInfo(), Entity.BoardIndex);
        // Read before the spawn as well, so that the report below does not depend on the item
        // still having its board.
        var (features, isMainBoard) = (Board.Features, !Board.IsEventBoard);
        Board.Spawn(this, target, price);
        if (isMainBoard)
            features.TellOfTap(tap);
    }

    private void ThrowDragWarning()
    {
        var options = WarningText.Options.DefaultValue;
        options.IsDynamicSizeDelta = true;
        Board.WarningTextFactory.ThrowWithOptions(Node.WorldPosition, Localizer.Instance.GetLocalizedWarningDrag(Entity.SetID), options);
    }

    private void ThrowBoosterWarning()
    {
        if (!ItemRuntimeData.IsBoosterPanelActive || ItemRuntimeData.BoosterData is not { } booster)
            return;
        var options = WarningText.Options.DefaultValue;
        var text = booster.GetWarningText();
        // For a special task item the bubble booster uses a different text, which is wrapped at a
        // width of 400.
        if (booster is BubbleBoosterData && Entity.IsSpecialTaskItem(Board.BoardData))
        {
            text = booster.GetWarningText(BubbleBoosterData.BubbleBoosterWarningSuffix);
            options.EnableWrapping = true;
            options.SizeDelta = options.SizeDelta with { X = 400 };
        }
        Board.WarningTextFactory.ThrowWithOptions(Node.WorldPosition, text, options);
    }
}
