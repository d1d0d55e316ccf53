namespace RibbonRoom;

/// <summary>One family of items: merging climbs its levels.</summary>
public partial class BoardItemSetData
{
    public int SetID;
    public string Name = "";
    public List<BoardItemData> Items = [];
    public BoardItemData? ItemSpawnedByLastLevel;
    public PriceGroupData? PriceGroup;
    public JellyGroupData? JellyGroupData;
    public bool HasTip;
    public bool HasSplitTip;
    public bool HasShortTip;

    /// <summary>Named as "11_3", because their sets may be read later than this one.</summary>
    [JsonProperty(nameof(TipItems))]
    [ContentReference(ContentReferenceKind.Item)]
    internal List<string> TipItemNames = [];
    public int RemoveLevel;
    public bool UseVariantLocalization;
    public int FeatureID;
    public Sprite? TutorialImage;

    /// <summary>What the set's tip shows, in order.</summary>
    [JsonIgnore]
    public List<BoardItemData?> TipItems =>
        TipItemNames
            .ConvertAll(ItemKeyParser.ParseItemInfo)
            .ConvertAll(kind =>
                CurrentGame.ShownBoardData.GetExactItemData(kind, skipWarning: true) ?? CurrentGame.MainBoardData.GetExactItemData(kind)
            );

    public bool BelongsToBoardWeek() => FeatureIDs.IsBoardWeek(FeatureID);
}

/// <summary>What selling pays, in coins, for each level of a set.</summary>
public class PriceGroupData
{
    public List<int> ItemPriceList = [];
}

/// <summary>What freeing an item from jelly costs, in gems, for each level of a set.</summary>
public class JellyGroupData
{
    public List<int> JellyPriceList = [];
}
