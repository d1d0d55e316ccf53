namespace RibbonRoom;

// Items of the chain that are on sale can be bought on the spot, unless the player has come from the shop.
public sealed partial class ItemTreePopup
{
    private HotSalesHandler? HotSales => _context.IsFromShop ? null : HotSalesHandler.Current;

    /// <summary>Reports tell apart who came by the sale's mark on a task.</summary>
    public override void SetTrigger(bool isUserClick, bool isGameplay)
    {
        base.SetTrigger(isUserClick, isGameplay);
        if (_context.Goal is { } goal && HotSalesHandler.Current?.IsInHotSale(goal.AsHeld()) == true)
            SetTrigger("hotsales_task_area_icon");
    }

    private void ArrangeHotSalesPerItem(ItemTreeCell cell)
    {
        if (HotSales is not { } sales || !sales.TryGetHotSaleSlot(cell.Item.ToItemInfo(), out var onShelf))
            return;
        var slot = onShelf.At(HotSalesSlot.Place.ItemTree);
        slot.ReportShown();
        Views.Create<ItemInfoTreeCellButtonView>("ItemTreeSaleButton", cell.Node).Initialize(slot);
    }

    private void AddSeeInStoreGroup()
    {
        if (HotSales?.Slots.Exists(slot => slot.ItemInfo.SetID == _item.SetID) != true)
            return;
        LiftGemCounter();
        Add<ItemTreeSeeInButton>().Button.Clicked += () =>
        {
            Close();
            ShopPopup.Open(new(IsUserClick: true, ScrollToHotSales: true));
        };
    }
}
