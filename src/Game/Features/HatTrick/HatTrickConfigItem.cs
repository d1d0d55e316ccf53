namespace RibbonRoom;

/// <summary>The hat event.</summary>
public class HatTrickConfigItem : RecurringEventWithExtras
{
    public HatTrickExtraConfig ExtraConfig = new();
}

/// <summary>How sticks are earned and what the hats hide.</summary>
public class HatTrickExtraConfig
{
    [RequiredContent("it ends after one round")]
    public int MaxCycle;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public List<HatTrickEnergyStickConfig> EnergyStickConfigList = [];

    [RequiredContent("only the last hat hides anything")]
    public List<HatTrickRewardProbabilityConfig> RewardProbabilityConfigList = [];

    [RequiredContent("there is no grand prize")]
    public RecurringRewardData? GrandRewardData;

    [RequiredContent("what is left over is worth nothing")]
    public RecurringConversionData? ConversionData;
    public bool DisableProgressText;
}

/// <summary>The energy that fills the bar once, and the sticks it pays.</summary>
public class HatTrickEnergyStickConfig
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("canes would cost nothing")]
    public int EnergyConsume;

    [RequiredContent("it brings no canes")]
    public int StickAmount;
}

/// <summary>The chances of one level of hats.</summary>
public class HatTrickRewardProbabilityConfig
{
    public int Level;

    [RequiredContent("only the last hat hides anything")]
    public List<HatTrickHatRewardProbability> RewardProbabilities = [];
}

/// <summary>The chances of the n-th hat opened.</summary>
public class HatTrickHatRewardProbability
{
    [RequiredContent("that hat is always empty")]
    public int TapNumber;
    public float BigReward;
    public float SideReward;
    public float EmptyReward;
}
