namespace RibbonRoom;

/// <summary>The album as it is authored: its tabs, and the pace at which it scrolls by itself.</summary>
public sealed class ItemCollectionData
{
    public float AutoScrollInitialWait;
    public float AutoScrollTabChangeDelay;
    public float AutoScrollPixelSpeed = 1000;
    public float AutoScrollDelayAfterCollect;
    public List<BoardItemCollectionData> ItemCollectionTabList = [];

    /// <summary>Items that are never new to the player. No tab may show them.</summary>
    public List<ItemInfo> AlwaysDiscoveryItems = [];

    public static ItemCollectionData Load() => JsonUtils.LoadFromFile<ItemCollectionData>("daily/album")!;
}

/// <summary>One tab of the album.</summary>
public sealed class BoardItemCollectionData
{
    [ContentReference(ContentReferenceKind.Text)]
    public string TitleKey = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string Picture = "";

    /// <summary>The sets it shows, from the top.</summary>
    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SerializedItemSetList = [];
}
