namespace RibbonRoom;

public class SharedRecurringEventLocalConfig
{
    /// <summary>The animation that shrinks an item when it is exchanged for points.</summary>
    public string CurrencyScaleDownAnim = "";

    /// <summary>The number of pieces into which an exchanged item bursts, by its level. Higher levels use the last entry.</summary>
    public List<int> CurrencyCreationRewardPerLevel = [];

    /// <summary>The view of the popup in which the player opens a step's reward.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string UniqueRewardsArea = "";

    [ContentReference(ContentReferenceKind.View)]
    public string CurrencyConversionPopup = "";

    /// <summary>The check mark on a claimed step.</summary>
    public Sprite? TickImage;
}
