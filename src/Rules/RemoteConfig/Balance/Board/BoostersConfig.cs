namespace RibbonRoom;

/// <summary>The prices and effects of the boosters.</summary>
public class BoostersConfig : RemoteConfig<BoostersConfig>
{
    protected override string ConfigName => "default_booster_config";

    public int AxeSplitCount;
    public bool WandCanUpgradeSpawners;
    public List<BoosterPriceConfig> Values = [];
}

/// <summary>The price of one booster pack. If it is 0, the price from the content is used.</summary>
public class BoosterPriceConfig
{
    public int ID;
    public int BoosterPrice;
}
