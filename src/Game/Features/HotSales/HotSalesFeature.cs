namespace RibbonRoom;

/// <summary>Items for sale that suit the coming tasks.</summary>
public sealed class HotSalesFeature : GameFeature
{
    public static readonly RemoteFeature<HotSalesConfig> Config = new("hot_sales_config") { After = ItemCollectionFeature.Config };

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new HotSalesHandler(Config.Value, player), Config.Value.Disable);
}
