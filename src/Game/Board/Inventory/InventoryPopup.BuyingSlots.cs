/*
 * Prices the inventory slots, sells them one at a time and decides whether a package of several
 * slots is offered. BuySlot changes the save first and then redraws the cells, which also
 * re-evaluates the offer, because UpdateCellsOfSelectedTab ends up in UpdateInventorySlotOffer.
 * The board and inventory used here are set by Initialize.
 */
namespace RibbonRoom;

public sealed partial class InventoryPopup
{
    /// <summary>
    /// On an event board the week's own list wins, and a missing handler, week or list falls back
    /// to the initial config.
    /// </summary>
    public List<int> GetSlotGemPrices() =>
        (Board.IsEventBoard ? Board.Session.Features.BoardWeekHandler?.ShownOrRunningWeekConfig?.InventoryPriceList : null)
        ?? CurrentGame.Balance.InitialBoardConfig.InventoryPriceList;

    public void BuySlot(InventoryCell cell)
    {
        var price = cell.UnlockGemPrice;
        var wallet = Board.PlayerSave.Wallet;
        if (!wallet.CanAfford(CollectableType.Gem, price))
        {
            PopupManager.ClosePopupAndOpenShop(this, price, isForInventorySlot: true);
            return;
        }
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            _inventory.InventorySize++;
            // The size has already been raised here, so the label carries the new size: going from
            // 8 to 9 slots gives inventory_9.
            wallet.TrySpend(CollectableType.Gem, price, $"inventory_{_inventory.InventorySize}");
        });
        _inventory.RaiseInventoryUpdated();
        SoundEffects.PlaySoundOfButtonPress();
        UpdateCellsOfSelectedTab();
        AnimationPreset.GetByName("Arrive").StartAnimation(cell.SlotImage.Node);
        VisualEffects.Play("HitBurst", cell.SlotImage.Node.WorldPosition);
        // Buying cell 19 completes its row of four (19 % 4 = 3), so the next slot for sale, if
        // there is one, starts a row below.
        var isLastInRow = cell.CellIndex % ColumnCount == ColumnCount - 1;
        if (isLastInRow)
            ScrollToNewRow();
    }

    private void ScrollToNewRow() =>
        Tween
            .AnimateValue(
                () => ScrollArea.NormalizedVerticalPosition,
                at => ScrollArea.NormalizedVerticalPosition = at,
                0,
                ScrollToNewRowSeconds,
                Node
            )
            .SetEase(Ease.OutCubic)
            .SetDelay(SecondsBeforeScrollToNewRow);

    /// <summary>Offers a package of several slots if the inventory is nearly full and would not exceed its maximum size.</summary>
    private void UpdateInventorySlotOffer()
    {
        var package = IAPController.CanTakePayments ? IAPController.GetPackagesConfig().GetInventorySlotPackage() : null;
        // True with at most one free slot: a size of 10 needs at least 9 items, since 9 > 8.
        var isNearlyFull = _inventory.InventoryItems.Count > _inventory.InventorySize - 2;
        var hasRoomForSlots = package != null && _inventory.InventorySize + package.Contents.Slots <= Board.BoardData.InventoryCellCount;
        InventorySlotOfferView.Node.SetActive(!_isSpawnerTabActive && isNearlyFull && hasRoomForSlots);
        if (InventorySlotOfferView.Node.Active)
            InventorySlotOfferView.Initialize(package!);
    }
}
