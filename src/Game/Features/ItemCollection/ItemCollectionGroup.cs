public sealed partial class DebugOptions
{
    private const string ItemCollection = "53 - Item Collection";

    [Option(ItemCollection)]
    public int ItemCollectionSetID { get; set; }

    /// <summary>
    /// A level of 0 selects the whole set, even if ApplyAllItemsInSet is false.
    /// </summary>
    [Option(ItemCollection)]
    public int ItemCollectionLevel { get; set; }

    [Option(ItemCollection)]
    public ItemCollectionElement.Type DiscoverType { get; set; }

    [Option(ItemCollection)]
    public bool ApplyAllItemsInSet { get; set; }

    /// <summary>
    /// Combines the four values above into one call. For set 12, level 3, only that item changes;
    /// with ApplyAllItemsInSet, each level of set 12 does.
    /// </summary>
    [Option(ItemCollection)]
    public void SetItem() =>
        ItemCollectionCheats.SetDiscovered(ItemCollectionSetID, ApplyAllItemsInSet ? 0 : ItemCollectionLevel, DiscoverType);

    [Option(ItemCollection)]
    public void SetAllItems() => ItemCollectionCheats.SetAllDiscovered(DiscoverType);
}
