namespace RibbonRoom;

/// <summary>The hot sales in the shop: items that the next tasks will require.</summary>
public sealed class HotSalesFeature : GameFeature
{
    public static readonly RemoteFeature<HotSalesConfig> RemoteConfig = new("hot_sales_config");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new HotSalesHandler(RemoteConfig.Value, player), RemoteConfig.Value.Disable);
}
