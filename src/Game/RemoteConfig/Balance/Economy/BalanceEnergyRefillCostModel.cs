namespace RibbonRoom;

/// <summary>The gem price of an energy refill, which rises with each refill of a day.</summary>
public class BalanceEnergyRefillCostModel : RemoteConfig<BalanceEnergyRefillCostModel>
{
    protected override string ConfigName => "default_energy_refill_config";

    [JsonProperty(Required = Required.Always)]
    public int InitialCost;

    /// <summary>The number of rises after which the price stays; 0 for no limit.</summary>
    public int CostStepLimit;

    [JsonProperty(Required = Required.Always)]
    public float Multiplier;
}
