namespace RibbonRoom;

// Picks the items on sale, restores them from the save, and sorts them for the shop.
public sealed partial class HotSalesHandler
{
    private void RestoreOrPickSlotItems()
    {
        var areSavedSlotsValid = _savedHotSales.Slots != null && _savedHotSales.Version == _config.Version;
        if (areSavedSlotsValid)
            CreateSortedSlots(_savedHotSales.Slots!.Where(saved => _config.Slots.Exists(slot => slot.Properties.SlotID == saved.ID)));
        else
            PickAndSaveSlotItems();
    }

    private void PickAndSaveSlotItems()
    {
        _savedHotSales.Slots = _itemPicker.PickItemsForSlots();
        CreateSortedSlots(_savedHotSales.Slots);
        foreach (var slot in Slots)
        {
            int stock = slot.IndexOnShelf < _config.InitialStocks.Count ? _config.InitialStocks[slot.IndexOnShelf] : DefaultStockPerSlot;
            slot.SavedSlot.InitialStock = stock;
            slot.SavedSlot.RemainingCount = stock;
        }
        _itemPicker.TesterLog?.LogSlotSummary(Slots);
    }

    /// <summary>
    /// Creates the slots and sorts them: those that cost an ad come before those that cost gems, each with the cheapest item first.
    /// </summary>
    private void CreateSortedSlots(IEnumerable<HotSalesEntity.HotSaleItemEntity> savedSlots)
    {
        var slots = savedSlots.Select(entity => new HotSalesSlot(entity));
        HotSalesSlot[] sorted = [.. slots.OrderByDescending(slot => slot.IsPaidByWatchingAd()).ThenBy(GetGemValue).ThenBy(slot => slot.ID)];
        Slots.Clear();
        Slots.AddRange(sorted);
        foreach (var (index, slot) in Slots.Index())
            slot.IndexOnShelf = index;

        int GetGemValue(HotSalesSlot slot)
        {
            if (!slot.IsPaidByWatchingAd())
                return slot.GemPrice;
            return _productCatalogue.TryGetValue(slot.ItemInfo, out var product) ? product.GemCost : int.MaxValue;
        }
    }
}
