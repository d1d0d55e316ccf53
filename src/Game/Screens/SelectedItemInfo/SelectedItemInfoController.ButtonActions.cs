/*
 * Carries out what the player clicks in the info area: popping bubbles, unlocking chests,
 * recharging spawners and removing jelly. Each click handler takes the item from the board's
 * current selection and returns silently if it doesn't fit the action. The gem purchases then meet
 * in TryBuyWithGems, which pays, changes the save, shows the result and refreshes the panels.
 * Tutorial steps and follow-up events are reported only after it has returned true.
 */
namespace RibbonRoom;

public partial class SelectedItemInfoController
{
    /// <summary>
    /// One handler serves all waits that gems can end, and the selected item decides which purchase
    /// is made.
    /// </summary>
    public void OnSkipWaitWithGemsClicked(BoardController board)
    {
        if (board.Selection.SelectedPosition?.Item is not { ItemRuntimeData.ItemEntity: { } entity } item)
            return;
        // The bubble is tested first, so a chest inside a bubble is popped and not unlocked.
        // Whatever is neither bubbled nor a chest is treated as a spawner.
        if (entity.IsBubbled)
            PayToPopBubble(item, entity);
        else if (item.ItemRuntimeData.BoardItemData is ChestBoardItem)
            PayToUnlockChest(board, item, entity);
        else
            PayToRechargeSpawner(item, entity);
    }

    public void OnRemoveJellyClicked(BoardController board)
    {
        if (board.Selection.SelectedPosition?.Item is not { ItemRuntimeData.ItemEntity: { IsJelly: true } entity } item)
            return;
        // The price is worked out again at the click from the entity's present state, not taken
        // from the button's text.
        TryBuyWithGems(_boardData!.GetGemPriceToRemoveJelly(entity), AnalyticsEvents.AnalyticsReasonPrefix.Jelly, item, () =>
            item.Jelly.RemoveFromSave(staysSelected: true)
        );
    }

    public void OnPopBubbleClicked(BoardController board)
    {
        if (board.Selection.SelectedPosition?.Item is { } item)
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), isAutomatic: true);
    }

    public void OnUnlockChestClicked(BoardController board) => StartUnlockingChest(board);

    public void StartUnlockingChest(BoardController board)
    {
        if (board.Selection.SelectedPosition?.Item is not { ItemRuntimeData.BoardItemData: ChestBoardItem chest } item)
            return;
        // Only a waiting chest can be started, so a second click on the same chest does nothing.
        if (item.ItemRuntimeData.ItemEntity is not { ChestState: ChestState.WAITING } entity)
            return;
        // Reaching the limit is enough to refuse: with a maximum of 1, one charging chest blocks
        // the next.
        if (board.ItemMarks.ChargingChestCount >= _boardData!.MaxChargingChestCount)
        {
            ChestInfoPanel.ChestLimitWarning.Open();
            return;
        }

        // The state changes before the tutorial, the analytics and the save request, so that they
        // follow a chest which is already charging.
        item.Charging.SetChestState(ChestState.CHARGING);
        TutorialController.Instance.OnStepActionDone(TutorialStepId.UnlockChest);
        EventBus<AnalyticsEvents.ScreenTapped>.Raise(new(AnalyticsEvents.AnalyticsReasonPrefix.TreasureBox.Text, chest.SetID));
        EventRaiser.RequestPlayerDataSave();
    }

    private void PayToPopBubble(ItemController item, ItemEntity entity)
    {
        // Without a price there is no offer, so the click is dropped. A price of 0 is still a
        // valid offer and goes on.
        if (BubbledItemInfoPanel.FindBubblePopPrice(entity) is not { } price)
            return;
        // Read before the purchase, since popping the bubble may itself move the tutorial on.
        var isTutorial = Tutorials.IsStepPending(TutorialStepId.PopBubble);
        var isBought = TryBuyWithGems(price, AnalyticsEvents.AnalyticsReasonPrefix.Bubble, item, () =>
            item.Bubble.RemoveFromSave(AnalyticsEvents.AnalyticsReasonPrefix.GemsSpent.Text)
        );
        if (!isBought)
            return;
        CurrentGame.Features?.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnBubbleBought), feature =>
            feature.OnBubbleBought()
        );
        if (isTutorial)
            Tutorials.NotifyOfStepActionDone(TutorialStepId.PopBubble);
    }

    private void PayToUnlockChest(BoardController board, ItemController item, ItemEntity entity)
    {
        // Ignores the click if the waiting time has just ended. The button can stay visible for a moment, but must not cost any gems then.
        if (entity.ChestState != ChestState.CHARGING)
            return;
        var isTutorialChest = ChestInfoPanel.IsTutorialChest(entity);
        // The tutorial chest costs 0 but still passes through TryBuyWithGems, so its save change
        // and panel refresh are the same as for a paid one.
        var price = isTutorialChest ? 0 : item.Charging.GemPriceToSkipCharging;
        var isBought = TryBuyWithGems(price, AnalyticsEvents.AnalyticsReasonPrefix.Spawner, item, () =>
            item.Charging.SkipChargingInSave(isChargingSkipPaid: true)
        );
        if (!isBought)
            return;
        // The skip step is reported only once the unlock step is no longer pending, which keeps
        // the two tutorial steps in order.
        if (isTutorialChest && Tutorials.IsStepPending(TutorialStepId.SkipChest) && !Tutorials.IsStepPending(TutorialStepId.UnlockChest))
            Tutorials.NotifyOfStepActionDone(TutorialStepId.SkipChest);
    }

    private void PayToRechargeSpawner(ItemController item, ItemEntity entity)
    {
        // Ignores the click if the waiting time has just ended. The button can stay visible for a moment, but must not cost any gems then.
        if (entity.SpawnerState != SpawnerState.NO_CAPACITY)
            return;
        // Kept in a local for the event that is raised after the purchase.
        var spawner = item.ItemRuntimeData.BoardItemData;
        var isBought = TryBuyWithGems(item.Charging.GemPriceToSkipCharging, AnalyticsEvents.AnalyticsReasonPrefix.Spawner, item, () =>
            item.Charging.SkipChargingInSave(isChargingSkipPaid: true)
        );
        if (!isBought)
            return;
        EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(spawner, AnalyticsEvents.AnalyticsReasonPrefix.GemsSpent.Text));
        if (Tutorials.IsStepPending(TutorialStepId.EmptySpawner))
            Tutorials.NotifyOfStepActionDone(TutorialStepId.EmptySpawner);
    }

    /// <summary>Spends the gems and changes the saved item, or opens the shop if the player has too few gems.</summary>
    /// <param name="changeItem">Changes the save, and returns what shows the change.</param>
    private bool TryBuyWithGems(
        int gemPrice,
        AnalyticsEvents.AnalyticsReasonPrefix reasonPrefix,
        ItemController item,
        Func<Action?> changeItem
    )
    {
        var trigger = $"{reasonPrefix.Text}_{item.ItemRuntimeData.BoardItemData.GetItemConfigKey()}";
        // Filled by the grant callback and run only after TrySpend has returned true, so a refused
        // payment shows no change.
        Action? showChangedItem = null;
        var isPaid = Wallet.TrySpend(CollectableType.Gem, gemPrice, trigger, grantPurchase: () => showChangedItem = changeItem());
        if (!isPaid)
        {
            // The same trigger text goes to the wallet and to the shop, which ties the shop visit
            // to the purchase that led to it.
            EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(new(gemPrice, trigger));
            return false;
        }

        showChangedItem?.Invoke();
        // The gems are already spent here. An error while refreshing is logged instead of thrown,
        // so callers still get true and finish their follow-up steps.
        Log.RunAndLogErrors(() => ShowPanelsForItem(SelectedItem));
        return true;
    }
}
