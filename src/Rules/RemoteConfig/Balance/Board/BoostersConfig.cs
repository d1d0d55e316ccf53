namespace RibbonRoom;

/// <summary>The prices and effects of the boosters.</summary>
public class BoostersConfig : RemoteConfig<BoostersConfig>
{
    protected override string ConfigName => "default_booster_config";

    public int AxeSplitCount;
    public bool WandCanUpgradeSpawners;
    public List<BoosterPriceConfig> Values = [];

    /// <summary>Returns the number of items into which the scissors split an item: 2 or 3, also if another number is configured.</summary>
    public int GetScissorsPieceCount() => Math.Clamp(AxeSplitCount, 2, 3);
}

/// <summary>The price of one booster pack. If it is 0, the price from the content is used.</summary>
public class BoosterPriceConfig
{
    public int ID;
    public int BoosterPrice;
}
