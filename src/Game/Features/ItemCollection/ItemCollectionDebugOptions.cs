public sealed partial class DebugOptions
{
    private const string ItemCollectionGroup = "53 - Item Collection";

    [Option(ItemCollectionGroup)]
    public int ItemCollectionSetID { get; set; }

    [Option(ItemCollectionGroup)]
    public int ItemCollectionLevel { get; set; }

    [Option(ItemCollectionGroup)]
    public ItemCollectionElement.Type DiscoverType { get; set; }

    [Option(ItemCollectionGroup)]
    public bool ApplyAllItemsInSet { get; set; }

    [Option(ItemCollectionGroup)]
    public void SetItem() =>
        ItemCollectionCheats.SetDiscovered(ItemCollectionSetID, ApplyAllItemsInSet ? 0 : ItemCollectionLevel, DiscoverType);

    [Option(ItemCollectionGroup)]
    public void SetAllItems() => ItemCollectionCheats.SetAllDiscovered(DiscoverType);
}
