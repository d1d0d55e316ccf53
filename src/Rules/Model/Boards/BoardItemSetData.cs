namespace RibbonRoom;

/// <summary>A set of items. Merging two equal items creates the item of the set's next level.</summary>
public partial class BoardItemSetData
{
    public int SetID;
    public string Name = "";
    public List<BoardItemData> Items = [];
    public BoardItemData? ItemSpawnedByLastLevel;
    public ItemSetSellPrices? PriceGroup;
    public ItemSetJellyPrices? JellyGroupData;
    public bool HasTip;
    public bool HasSplitTip;
    public bool HasShortTip;

    /// <summary>
    /// The keys of the set's tip items, such as "11_3". The sets of these items may not be loaded yet when this set is read.
    /// </summary>
    [JsonProperty(nameof(TipItems))]
    [ContentReference(ContentReferenceKind.Item)]
    internal List<string> ItemTreeTipItemKeys = [];
    public int RemoveLevel;
    public bool UseVariantLocalization;
    public int FeatureID;
    public Sprite? TutorialImage;

    /// <summary>The items that are shown as a tip in the set's item information, in order.</summary>
    [JsonIgnore]
    public List<BoardItemData?> TipItems =>
        ItemTreeTipItemKeys
            .ConvertAll(ItemKeyConverter.ParseItemInfo)
            .ConvertAll(kind => Items[0].Board.GetItemData(kind, skipWarning: true) ?? CurrentGame.MainBoardData.GetItemData(kind));

    public bool BelongsToBoardWeek() => FeatureIDs.IsBoardWeek(FeatureID);
}

/// <summary>The price in coins at which each level of a set is sold.</summary>
public class ItemSetSellPrices
{
    public List<int> ItemPriceList = [];
}

/// <summary>The price in gems for freeing each level of a set from jelly.</summary>
public class ItemSetJellyPrices
{
    public List<int> JellyPriceList = [];
}
