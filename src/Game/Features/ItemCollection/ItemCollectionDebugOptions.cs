public sealed partial class DebugOptions
{
    private const string ItemCollectionMenuGroup = "53 - Item Collection";

    /// <summary>
    /// Setting a value here changes nothing by itself; SetItem reads it when it is run.
    /// </summary>
    [Option(ItemCollectionMenuGroup)]
    public int ItemCollectionSetID { get; set; }

    [Option(ItemCollectionMenuGroup)]
    public int ItemCollectionLevel { get; set; }

    [Option(ItemCollectionMenuGroup)]
    public DiscoverableItem.Type DiscoverType { get; set; }

    /// <summary>
    /// When true, SetItem passes level 0, which stands for the whole set, and ItemCollectionLevel
    /// is ignored.
    /// </summary>
    [Option(ItemCollectionMenuGroup)]
    public bool ApplyAllItemsInSet { get; set; }

    [Option(ItemCollectionMenuGroup)]
    public void SetItem() =>
        ItemCollectionCheats.SetDiscovered(ItemCollectionSetID, ApplyAllItemsInSet ? 0 : ItemCollectionLevel, DiscoverType);

    /// <summary>
    /// Uses only DiscoverType; the set and level have no effect.
    /// </summary>
    [Option(ItemCollectionMenuGroup)]
    public void SetAllItems() => ItemCollectionCheats.SetAllDiscovered(DiscoverType);
}
