namespace RibbonRoom;

/// <summary>Prices and powers of the boosters.</summary>
public class BoosterConfigModel : RemoteConfig<BoosterConfigModel>
{
    protected override string ConfigName => "default_booster_config";

    public int AxeSplitCount;
    public bool WandCanUpgradeSpawners;
    public List<BoosterElementModel> Values = [];
}

/// <summary>The price of one booster pack; 0 keeps the authored price.</summary>
public class BoosterElementModel
{
    public int ID;
    public int BoosterPrice;
}
