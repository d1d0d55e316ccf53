/*
 * Carries override values as plain data: a minimum level, two item texts and a list with one entry
 * per overridden item.
 */
namespace RibbonRoom;

/// <summary>Overrides for the values of currency items.</summary>
public class CollectableOverrides
{
    public int ExtraItemMinimumLevel;

    /// <summary>
    /// The JSON name differs from the field's, so renaming the field leaves saved data readable,
    /// while changing the attribute does not.
    /// </summary>
    [JsonProperty("ExtraItemCollectableOnDezov")]
    public string ExtraItemCollectableOnMerge = "";
    public string ExtraItemCollectableOnBubbleFinished = "";
    public List<CollectableOverride> Values = [];
}

public class CollectableOverride
{
    public string SetIDLevel = "";
    public int RewardAmount;
    public int AnimatedAmount;
}
