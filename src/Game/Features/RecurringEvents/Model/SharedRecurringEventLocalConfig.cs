namespace RibbonRoom;

/// <summary>What all events share.</summary>
public class SharedRecurringEventLocalConfig
{
    /// <summary>How an item shrinks as it is cashed in.</summary>
    public string CurrencyScaleDownAnim = "";

    /// <summary>How many pieces an item of level 1, 2, … bursts into. Higher levels are like the last.</summary>
    public List<int> CurrencyCreationRewardPerLevel = [];

    /// <summary>The view in which a step's reward is opened.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string UniqueRewardsArea = "";

    [ContentReference(ContentReferenceKind.View)]
    public string CurrencyConversionPopup = "";

    /// <summary>Stands in a claimed step's place.</summary>
    public Sprite? TickImage;
}
