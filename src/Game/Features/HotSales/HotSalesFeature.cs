namespace RibbonRoom;

/// <summary>The hot sales in the shop: items that the next tasks will require.</summary>
public sealed class HotSalesFeature : GameFeature
{
    public static readonly RemoteFeature<HotSalesConfig> Config = new("hot_sales_config")
    {
        FeatureActivatedBeforeThis = ItemCollectionFeature.Config,
    };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [Config];

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new HotSalesHandler(Config.Value, player), Config.Value.Disable);
}
