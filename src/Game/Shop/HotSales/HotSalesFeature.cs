/*
 * Builds the hot sales handler from the remote configuration and passes it, with that
 * configuration's Disable flag, to the master handler to start.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>Items for sale that suit the coming tasks.</summary>
public sealed class HotSalesFeature : GameFeature
{
    private static readonly RemoteFeature<VeskHotSalesConfig> Config = new("hot_sales_config");

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new HotSalesHandler(Config.Value, player), Config.Value.Disable);
}
