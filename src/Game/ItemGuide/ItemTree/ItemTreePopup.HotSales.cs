namespace RibbonRoom;

// Sells items of the merge chain that are on sale, unless the popup was opened from the shop.
public sealed partial class ItemTreePopup
{
    private HotSalesHandler? HotSalesHandler => _options.IsOpenedFromShop ? null : HotSalesHandler.Current;

    /// <summary>Reports a separate open reason if the popup was opened from a task card whose item is on sale.</summary>
    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown)
    {
        base.SetOpenReason(isOpenedByPlayer, isBoardShown);
        if (_options.TaskGoal is { } goal && HotSalesHandler.Current?.IsOnSale(goal.ToSavedItem()) == true)
            SetOpenReason("hotsales_task_area_icon");
    }

    private void AddHotSalesButton(ItemTreeCell cell)
    {
        if (HotSalesHandler is not { } sales || !sales.TryFindSlotWithItem(cell.Item.ToItemInfo(), out var onShelf))
            return;
        var slot = onShelf.CopyForSaleLocation(HotSalesSlot.SaleLocation.ItemTree);
        slot.ReportRewardShown();
        ViewFactory.Create<ItemTreeBuyButton>("ItemTreeSaleButton", cell.Node).Initialize(slot);
    }

    private void AddShopButton()
    {
        if (HotSalesHandler?.Slots.Exists(slot => slot.ItemInfo.SetID == _shownItem.SetID) != true)
            return;
        ShowGemCounterAboveBackground();
        AddPanel<ItemTreeShopPanel>().ShopButton.Clicked += () =>
        {
            Close();
            ShopPopup.Open(new(IsOpenedByPlayer: true, ShouldScrollToHotSales: true));
        };
    }
}

/// <summary>The button that buys an item on sale.</summary>
public sealed class ItemTreeBuyButton : Component
{
    public PriceButtonContent PriceButtonContent = null!;

    private HotSalesSlot _hotSalesSlot = null!;

    public void Initialize(HotSalesSlot slot)
    {
        _hotSalesSlot = slot;
        PriceButtonContent.ShowPrice(slot);
    }

    public void OnClicked()
    {
        if (!_hotSalesSlot.IsInStock())
            ShopHelper.ShowWarningAtNode(Node, "key_out_of_stock");
        else
            _hotSalesSlot.BuyReward(Node, OnItemBought, OpenShop);
    }

    private void OpenShop()
    {
        PopupManager.Close<ItemTreePopup>();
        ShopPopup.OpenForMissingGems(_hotSalesSlot.GemPrice);
    }

    private void OnItemBought()
    {
        Initialize(_hotSalesSlot);
        ShelfSlotView.ShowGrantedReward(_hotSalesSlot);
    }
}
