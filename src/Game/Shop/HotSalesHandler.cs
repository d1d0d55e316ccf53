namespace VevazAzovaz.Shop;

/// <summary>The shop's sale of items that tasks ask for. Without slots nothing is on sale.</summary>
public partial class HotSalesHandler
{
    public enum FirebaseLocation { Shop, ItemInfo, TaskArea }

    public List<HotSalesSlot> Slots { get; } = [];

    public bool TryGetHotSaleSlot(ItemInfo itemInfo, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out HotSalesSlot? slot) =>
        (slot = Slots.Find(candidate => candidate.ItemInfo == itemInfo)) != null;
}

/// <summary>One item on sale, and its stock.</summary>
public partial class HotSalesSlot
{
    public ItemInfo ItemInfo { get; set; }

    public int Count { get; set; }

    public bool HasCount() => Count > 0;
}
