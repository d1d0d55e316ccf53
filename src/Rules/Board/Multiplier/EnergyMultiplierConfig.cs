namespace RibbonRoom;

/// <summary>Configures which spawners can spend more energy on a tap to give a better item.</summary>
public class EnergyMultiplierConfig
{
    public bool IsActive;
    public float CurrencyClosestLevelProbability;
    public List<int> EnabledSpawners = [];
    public List<SingleMultiplierConfig> MultiplierOptions = [];

    public SingleMultiplierConfig? FindMultiplierConfig(int multiplier) =>
        MultiplierOptions.FindLast(options => options.Multiplier == multiplier);
}

/// <summary>The requirements and costs of one multiplier.</summary>
public class SingleMultiplierConfig
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("a tap on a spawner costs no energy")]
    public int Multiplier;
    public int UnlockLevel;
    public int UnlockEnergy;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("spawners never run out of items")]
    public float DefaultCapacityReduceAmount;
    public List<SpawnerMultiplierConfig> SpawnerOptions = [];

    public float GetSpawnerCapacityUsedPerSpawn(int spawnerSetId) =>
        SpawnerOptions.FindLast(options => options.Spawners.Contains(spawnerSetId))?.CapacityReduceAmount ?? DefaultCapacityReduceAmount;
}

/// <summary>The capacity that spawners lose on each tap with a multiplier.</summary>
public class SpawnerMultiplierConfig
{
    public List<int> Spawners = [];

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("these spawners never run out of items")]
    public float CapacityReduceAmount;
}
