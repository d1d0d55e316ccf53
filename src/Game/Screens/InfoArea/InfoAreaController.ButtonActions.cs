/*
 * Handles the info area's clicks: buying with gems, opening the bubble popup and starting a chest.
 * The handlers act on the item at the board's selected position and return silently if there is
 * none or it doesn't fit the action. Gem purchases go through TryBuy, which takes payment, runs
 * the callback that grants the purchase and refreshes the panels. Tutorial steps and feature
 * notices follow only when it returns true. The jelly and chest handlers need _boardData, so
 * BoardInitialized must have arrived first.
 */
namespace RibbonRoom;

public partial class InfoAreaController
{
    public void OnSkipWaitWithGemsClicked(BoardController board)
    {
        if (board.SelectedPosition?.Item is not { ItemRuntimeData.ItemEntity: { } entity } item)
            return;
        if (entity.IsBubbled)
            BuyBubblePop(item, entity);
        else
            BuyRecharge(board, item, entity);
    }

    public void OnFreeFromJellyClicked(BoardController board)
    {
        if (board.SelectedPosition?.Item is not { ItemRuntimeData.ItemEntity: { IsJelly: true } entity } item)
            return;
        TryBuy(_boardData!.GetJellyGemPrice(entity), ReportEvents.ReasonPrefix.Jelly, item, () => item.RemoveJelly(isSelected: true));
    }

    public void OnPopBubbleClicked(BoardController board)
    {
        if (board.SelectedPosition?.Item is { } item)
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), isAutomatic: true);
    }

    public void OnUnlockChestClicked(BoardController board) => StartUnlockingChest(board);

    public void StartUnlockingChest(BoardController board)
    {
        if (board.SelectedPosition?.Item is not { ItemRuntimeData.BoardItemData: BoardItemChestSpawner chest } item)
            return;
        // Only a WAITING chest gets past here, so a second click on a chest that is already
        // CHARGING changes nothing and raises no second tap event.
        if (item.ItemRuntimeData.ItemEntity is not { ChestState: ChestState.WAITING } entity)
            return;
        // The limit counts chests already charging: with a maximum of 1 and one chest charging, 1
        // >= 1 shows the warning and this chest stays WAITING.
        if (board.ChargingChestCount >= _boardData!.MaxChargingChestCount)
        {
            ChestLimitWarningAnimation.ShowWarning(ChestItemInfo.ChestLimitWarning.Node);
            return;
        }

        // The state changes before the save is raised, so a save made in response finds the chest
        // CHARGING.
        item.SetChestState(ChestState.CHARGING);
        board.UpdateUnopenedChestMarks(item);
        TutorialController.Instance.OnStepActionDone(TutorialStepId.UnlockChest);
        EventBus<ReportEvents.ScreenTapped>.Raise(new(ReportEvents.ReasonPrefix.TreasureBox.Value, chest.SetID));
        EventBusRaiser.SaveBoard();
    }

    private void BuyBubblePop(ItemController item, ItemEntity entity)
    {
        if (BubbledItemInfo.FindPopOffer(entity) is not { } offer)
            return;
        // Read once before the purchase, because the same answer sets the price to 0 and later
        // decides whether the tutorial step is completed.
        var isTutorial = Tutorials.IsStepPending(TutorialStepId.PopBubble);
        var price = isTutorial ? 0 : offer.ReqGemToSkip;
        var isBought = TryBuy(price, ReportEvents.ReasonPrefix.Bubble, item, () =>
            item.RemoveBubble(ReportEvents.ReasonPrefix.GemSpend.Value)
        );
        if (!isBought)
            return;
        CurrentGame.Features?.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnBubbleBought), feature =>
            feature.OnBubbleBought()
        );
        if (isTutorial)
            Tutorials.NotifyStepDone(TutorialStepId.PopBubble);
    }

    private void BuyRecharge(BoardController board, ItemController item, ItemEntity entity)
    {
        var data = item.ItemRuntimeData.BoardItemData;
        var isChest = data is BoardItemChestSpawner;
        // The button can stay visible for a moment after the waiting time is over. A click in that moment must cost nothing.
        var isWaiting = isChest ? entity.ChestState == ChestState.CHARGING : entity.SpawnerState == SpawnerState.NO_CAPACITY;
        if (!isWaiting)
            return;
        var price = ChestItemInfo.IsTutorialChest(entity) ? 0 : item.SkipChargingGemPrice;
        var isBought = TryBuy(price, ReportEvents.ReasonPrefix.Spawner, item, SkipWait);
        if (!isBought)
            return;
        CompleteRechargeTutorial(entity, isChest);
        if (isChest)
            board.UpdateUnopenedChestMarks(item);

        // Runs as TryBuy's callback, so nothing is skipped unless the payment went through. The
        // recharge event is for spawners; a chest raises none here.
        void SkipWait()
        {
            item.SkipCharging(isBought: true);
            if (!isChest)
                EventBus<ReportEvents.SpawnerRecharged>.Raise(new(data, ReportEvents.ReasonPrefix.GemSpend.Value));
        }
    }

    private static void CompleteRechargeTutorial(ItemEntity entity, bool isChest)
    {
        // A tutorial chest completes SkipChest only once UnlockChest is no longer pending. While
        // UnlockChest is still pending, a chest completes neither step, because the branch below
        // excludes chests.
        var isSkipChestStep =
            ChestItemInfo.IsTutorialChest(entity)
            && Tutorials.IsStepPending(TutorialStepId.SkipChest)
            && !Tutorials.IsStepPending(TutorialStepId.UnlockChest);
        if (isSkipChestStep)
            Tutorials.NotifyStepDone(TutorialStepId.SkipChest);
        else if (!isChest && Tutorials.IsStepPending(TutorialStepId.EmptySpawner))
            Tutorials.NotifyStepDone(TutorialStepId.EmptySpawner);
    }

    /// <summary>Spends the gems and grants the purchase, or opens the shop if the player has too few gems.</summary>
    private bool TryBuy(int price, ReportEvents.ReasonPrefix reasonPrefix, ItemController item, Action grantPurchase)
    {
        var trigger = $"{reasonPrefix.Value}_{item.ItemRuntimeData.BoardItemData.GetItemConfigKey()}";
        var isPaid = Wallet.TrySpend(CollectableType.Gem, price, trigger);
        if (!isPaid)
        {
            EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(new(price, trigger));
            return false;
        }

        grantPurchase();
        // Uses the current selection instead of the item parameter, because granting the purchase
        // may have changed it. With nothing selected, the refresh returns at once.
        UpdateItemInfo(SelectedItem);
        return true;
    }
}
