namespace RibbonRoom;

public class HatTrickConfig : RecurringEventConfigBase
{
    public HatTrickExtraConfig ExtraConfig = new();
}

/// <summary>How the player gets the sticks that open hats, and what the hats contain.</summary>
public class HatTrickExtraConfig
{
    [RequiredContent("the event ends after one round")]
    public int MaxCycle;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public List<HatTrickBarFillConfig> EnergyStickConfigList = [];

    [RequiredContent("only the last hat contains something")]
    public List<HatTrickRewardProbabilityConfig> RewardProbabilityConfigList = [];

    [RequiredContent("there is no grand prize")]
    public RecurringEventStepData? GrandRewardData;

    [RequiredContent("players get nothing for the event currency that is left at the end")]
    public RemainingCurrencyConversionData? ConversionData;
    public bool DisableProgressText;
}

/// <summary>The energy that fills the bar once, and the sticks that the player gets for it.</summary>
public class HatTrickBarFillConfig
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("players get sticks without using energy")]
    public int EnergyConsume;

    [RequiredContent("players get no sticks for their energy")]
    public int StickAmount;
}

/// <summary>The chances of finding the bunny or a side reward in the hats of one level.</summary>
public class HatTrickRewardProbabilityConfig
{
    public int Level;

    [RequiredContent("only the last hat contains something")]
    public List<HatTrickHatRewardProbability> RewardProbabilities = [];
}

/// <summary>The chances of finding something in the n-th hat that the player opens in a level.</summary>
public class HatTrickHatRewardProbability
{
    [RequiredContent("this hat is always empty")]
    public int TapNumber;
    public float BigReward;
    public float SideReward;
    public float EmptyReward;
}
