namespace RibbonRoom;

/// <summary>Whatever keeps rewards that may hold a feature's items.</summary>
public interface IFeatureItemRewardHolder
{
    void ConvertRewards(ItemRewardConvertEvents.FeatureAvailabilityChanged e);
}

/// <summary>Which side of a pair is shown and granted.</summary>
public enum ItemRewardConvertType
{
    FeatureItem = 1,
    GameItem = 2,
}

/// <summary>A feature's item and its stand-in.</summary>
public class ItemRewardConvertConfig
{
    public string FeatureItemSetIDLevel = "";

    [RequiredContent("players lose the item while its feature is off")]
    public string GameItemSetIDLevel = "";

    public bool ContainsItem(string setIDLevel) => setIDLevel == FeatureItemSetIDLevel || setIDLevel == GameItemSetIDLevel;
}
