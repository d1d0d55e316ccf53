namespace RibbonRoom;

/// <summary>The price of an energy refill in gems.</summary>
public class EnergyRefillPriceConfig : RemoteConfig<EnergyRefillPriceConfig>
{
    protected override string ConfigName => "default_energy_refill_config";

    [JsonProperty(Required = Required.Always)]
    public int InitialCost;

    /// <summary>The maximum number of price increases per day, or 0 for no limit.</summary>
    public int CostStepLimit;

    [JsonProperty(Required = Required.Always)]
    public float Multiplier;
}
