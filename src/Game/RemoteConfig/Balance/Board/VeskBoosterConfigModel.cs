namespace VevazAzovaz.RemoteConfig;

/// <summary>Prices and powers of the boosters.</summary>
public class VeskBoosterConfigModel : RemoteRecord<VeskBoosterConfigModel>
{
    protected override string Resource => "default_booster_config";

    public int AxeSplitCount;
    public bool WandCanUpgradeSpawners;
    public List<VeskBoosterElementModel> Values = [];
}

/// <summary>The price of one booster pack; 0 keeps the authored price.</summary>
public class VeskBoosterElementModel
{
    public int ID;
    public int BoosterPrice;
}
