namespace RibbonRoom;

/// <summary>The tabs of the item collection, and the speed of its automatic scrolling.</summary>
public sealed class ItemCollectionData
{
    public float AutoScrollInitialWait;
    public float AutoScrollTabChangeDelay;
    public float AutoScrollPixelSpeed = 1000;
    public float AutoScrollDelayAfterCollect;
    public List<ItemCollectionTabData> ItemCollectionTabList = [];

    /// <summary>Items that the player knows from the start. They must not be on a tab.</summary>
    public List<ItemInfo> AlwaysDiscoveryItems = [];

    public static ItemCollectionData Load() => JsonUtils.DeserializeContentFile<ItemCollectionData>("daily/album") ?? new();
}

public sealed class ItemCollectionTabData
{
    [ContentReference(ContentReferenceKind.Text)]
    public string TitleKey = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string Picture = "";

    /// <summary>The item sets on the tab, from the top.</summary>
    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SerializedItemSetList = [];
}
