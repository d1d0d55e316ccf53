namespace RibbonRoom;

/// <summary>A trail of gifts that never ends; now and then a step has a price.</summary>
public sealed class EndlessTreasureFeature : GameFeature
{
    public static readonly RemoteFeature<EndlessTreasureConfig> Config = new("endless_config")
    {
        PrecedingFeature = PrizeWheelFeature.Config,
    };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [Config];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "Endless" ? new ShopEndlessPackage() : null;

    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new EndlessTreasureHandler());
}
