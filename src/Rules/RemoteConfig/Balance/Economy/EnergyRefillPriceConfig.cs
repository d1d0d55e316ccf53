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

    /// <summary>Returns the price after a number of paid refills. It is rounded down to whole gems after each increase.</summary>
    public int GetPrice(int paidRefillCount)
    {
        var steps = CostStepLimit == 0 ? paidRefillCount : Math.Min(CostStepLimit, paidRefillCount);
        var price = InitialCost;
        for (var i = 0; i < steps && price < int.MaxValue; i++)
            price = (int)Math.Min(price * Multiplier, (double)int.MaxValue);
        return price;
    }
}
