namespace RibbonRoom;

/// <summary>The hat event.</summary>
public class HatTrickConfigItem : RecurringEventWithExtras
{
    public HatTrickExtraConfig ExtraConfig = new();
}

/// <summary>How sticks are earned and what the hats hide.</summary>
public class HatTrickExtraConfig
{
    public int MaxCycle;

    [Names(Named.ItemSet)]
    public List<int> SpawnerList = [];
    public List<HatTrickEnergyStickConfig> EnergyStickConfigList = [];
    public List<HatTrickRewardProbabilityConfig> RewardProbabilityConfigList = [];
    public RecurringRewardData? GrandRewardData;
    public RecurringConversionData? ConversionData;
    public bool DisableProgressText;
}

/// <summary>The energy that fills the bar once, and the sticks it pays.</summary>
public class HatTrickEnergyStickConfig
{
    [JsonProperty(Required = Required.Always)]
    public int EnergyConsume;
    public int StickAmount;
}

/// <summary>The chances of one level of hats.</summary>
public class HatTrickRewardProbabilityConfig
{
    public int Level;
    public List<HatTrickHatRewardProbability> RewardProbabilities = [];
}

/// <summary>The chances of the n-th hat opened.</summary>
public class HatTrickHatRewardProbability
{
    public int TapNumber;
    public float BigReward;
    public float SideReward;
    public float EmptyReward;
}
