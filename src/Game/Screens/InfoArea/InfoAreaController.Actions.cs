/*
 * Carries out the taps on the strip's buttons for the item selected on the board. Each handler
 * reads the selection and the item's state anew and does nothing if they no longer fit. Purchases
 * go through TryBuy, which takes the gems, runs the delivery passed to it and refreshes the panel,
 * or else asks for the shop. Lessons and task progress move on only after a purchase has
 * succeeded.
 */
namespace RibbonRoom;

public partial class InfoAreaController
{
    public void GemSkipClicked(BoardController board)
    {
        if (board.SelectedPosition?.Item is not { ItemRuntimeData.ItemEntity: { } entity } item)
            return;
        // The same button serves bubbles, chests and spawners; the bubble comes first, whatever
        // item is inside it.
        if (entity.IsBubbled)
            BuyBubble(item, entity);
        else
            BuyRecharge(board, item, entity);
    }

    public void JellySkipClicked(BoardController board)
    {
        if (board.SelectedPosition?.Item is not { ItemRuntimeData.ItemEntity: { IsJelly: true } entity } item)
            return;
        // The delivery runs only after the gems are spent.
        TryBuy(_boardData!.GetItemJellyPrice(entity), ReportEvent.TriggerPrefix.Jelly, item, () => item.RemoveJelly(select: true));
    }

    public void BubblePopClicked(BoardController board)
    {
        if (board.SelectedPosition?.Item is { } item)
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), byItself: true);
    }

    public void OpenChestClicked(BoardController board) => OpenChest(board);

    public void OpenChest(BoardController board)
    {
        if (board.SelectedPosition?.Item is not { ItemRuntimeData.BoardItemData: BoardItemChestSpawner chest } item)
            return;
        // Only a waiting chest can start, so a second tap on one already charging changes nothing.
        if (item.ItemRuntimeData.ItemEntity is not { ChestState: ChestState.WAITING } entity)
            return;
        // With a limit of 1 and one chest charging, the tap only opens the warning; the chest
        // stays waiting and nothing is saved.
        if (board.ChargingChestCount >= _boardData!.MaxChargingChestCount)
        {
            WarningBoxAnimationController.OpenWarningTextBox(ChestItemInfo.AutoDeselectHandler.Node);
            return;
        }

        item.SetChestState(ChestState.CHARGING);
        board.MarkWaitingChests(item);
        TutorialController.Instance.Finish(TutorialIndex.UnlockChest);
        EventBus<ReportEvent.ScreenTap>.Raise(new(ReportEvent.TriggerPrefix.TreasureBox.Value, chest.SetID));
        EventBusRaiser.SaveBoard();
    }

    private void BuyBubble(ItemController item, ItemEntity entity)
    {
        // An item without an offer can't be bought, even if its button was tapped.
        if (BubbledItemInfo.GetOffer(entity) is not { } offer)
            return;
        // Read once before buying, so the same answer sets the price to 0 and later finishes the
        // lesson.
        var isLesson = Lessons.IsPending(TutorialIndex.PopBubble);
        var isBought = TryBuy(isLesson ? 0 : offer.ReqGemToSkip, ReportEvent.TriggerPrefix.Bubble, item, () =>
            item.RemoveBubble(ReportEvent.TriggerPrefix.GemSpend.Value)
        );
        if (isBought)
            CurrentGame.Features?.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.BuyBubble), feature => feature.BuyBubble());
        if (isBought && isLesson)
            Lessons.Finish(TutorialIndex.PopBubble);
    }

    private void BuyRecharge(BoardController board, ItemController item, ItemEntity entity)
    {
        var data = item.ItemRuntimeData.BoardItemData;
        var isChest = data is BoardItemChestSpawner;
        // The button outlives the wait by up to one refresh; a tap in that moment must cost nothing.
        if (isChest ? entity.ChestState != ChestState.CHARGING : entity.SpawnerState != SpawnerState.NO_CAPACITY)
            return;
        var price = ChestItemInfo.IsLessonChest(entity) ? 0 : item.SkipPrice;
        // A refused payment leaves before any lesson is finished or chest marked.
        if (!TryBuy(price, ReportEvent.TriggerPrefix.Spawner, item, Recharge))
            return;

        // Skipping counts as learned only on the lesson chest and only after unlocking has been
        // learned; the spawner lesson ends with a recharge of any spawner.
        if (
            ChestItemInfo.IsLessonChest(entity)
            && Lessons.IsPending(TutorialIndex.SkipChest)
            && !Lessons.IsPending(TutorialIndex.UnlockChest)
        )
            Lessons.Finish(TutorialIndex.SkipChest);
        else if (!isChest && Lessons.IsPending(TutorialIndex.EmptySpawner))
            Lessons.Finish(TutorialIndex.EmptySpawner);
        // This ends a charge just as OpenChest begins one, and both then have the waiting chests
        // marked again.
        if (isChest)
            board.MarkWaitingChests(item);

        // Runs inside TryBuy, after payment and before the panel is refreshed. Only spawners
        // report a recharge.
        void Recharge()
        {
            item.SkipChargingState(isBought: true);
            if (!isChest)
                EventBus<ReportEvent.SpawnerRecharge>.Raise(new(data, ReportEvent.TriggerPrefix.GemSpend.Value));
        }
    }

    /// <summary>Charges and delivers, or sends a player with too few gems to the shop.</summary>
    private bool TryBuy(int price, ReportEvent.TriggerPrefix prefix, ItemController item, Action deliver)
    {
        // Names the purchase by its kind and item, for the wallet and the shop request alike.
        var trigger = $"{prefix.Value}_{item.ItemRuntimeData.BoardItemData.GetStringValue()}";
        if (!Wallet.Spend(CollectableType.Gem, price, trigger))
        {
            EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(new(price, trigger));
            return false;
        }

        deliver();
        // Takes the selection as it stands after delivery, not the item that was bought, so the
        // panel matches the board.
        ShowSelectedItemInfo(SelectedItem);
        return true;
    }
}
