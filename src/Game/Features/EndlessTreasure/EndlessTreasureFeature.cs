namespace RibbonRoom;

/// <summary>
/// The endless treasure: a trail of steps with rewards. Most steps are free, and the player must buy some of them to go on.
/// </summary>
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
