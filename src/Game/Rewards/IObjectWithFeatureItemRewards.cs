namespace RibbonRoom;

/// <summary>An object with rewards that may contain the items of a feature.</summary>
public interface IObjectWithFeatureItemRewards
{
    void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementPairs replacementPairs);
}

/// <summary>Which of the two items is shown and granted: the feature's item or its placeholder.</summary>
public enum FeatureItemOrPlaceholder
{
    FeatureItem = 1,
    GameItem = 2,
}

/// <summary>An item of a feature, and the placeholder that replaces it while the feature is not active.</summary>
public class ItemRewardConversionConfig
{
    public string FeatureItemSetIDLevel = "";

    [RequiredContent("players lose the item while its feature is off")]
    public string GameItemSetIDLevel = "";

    public bool ContainsItem(string itemKey) => itemKey == FeatureItemSetIDLevel || itemKey == GameItemSetIDLevel;
}
