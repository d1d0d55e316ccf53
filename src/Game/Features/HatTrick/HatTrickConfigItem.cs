namespace RibbonRoom;

public class HatTrickConfigItem : RecurringEventWithExtras
{
    public HatTrickExtraConfig ExtraConfig = new();
}

/// <summary>How the player gets sticks, and what the hats contain.</summary>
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

/// <summary>The energy that fills the bar once, and the sticks that the player gets for it.</summary>
public class HatTrickEnergyStickConfig
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("canes would cost nothing")]
    public int EnergyConsume;

    [RequiredContent("it brings no canes")]
    public int StickAmount;
}

/// <summary>The chances for the hats of one level.</summary>
public class HatTrickRewardProbabilityConfig
{
    public int Level;

    [RequiredContent("only the last hat hides anything")]
    public List<HatTrickHatRewardProbability> RewardProbabilities = [];
}

/// <summary>The chances for the n-th opened hat.</summary>
public class HatTrickHatRewardProbability
{
    [RequiredContent("that hat is always empty")]
    public int TapNumber;
    public float BigReward;
    public float SideReward;
    public float EmptyReward;
}
