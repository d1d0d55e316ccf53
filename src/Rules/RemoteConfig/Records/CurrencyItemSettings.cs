/*
 * Carries currency item overrides read from JSON, where a missing key leaves a field at its
 * initial value.
 */
namespace RibbonRoom;

/// <summary>Overrides for the values of currency items.</summary>
public class CurrencyItemSettings
{
    public int ExtraItemMinimumLevel;

    /// <summary>
    /// The JSON key differs from the field name.
    /// </summary>
    [JsonProperty("ExtraItemCollectableOnDezov")]
    public string ExtraItemCollectableOnMerge = "";
    public string ExtraItemCollectableOnBubbleFinished = "";
    public List<CurrencyItemAmountOverride> Values = [];
}

public class CurrencyItemAmountOverride
{
    public string SetIDLevel = "";
    public int RewardAmount;
    public int AnimatedAmount;
}
