namespace RibbonRoom;

/// <summary>The endless treasure: a trail of steps with rewards, some of which the player must buy.</summary>
public sealed class EndlessTreasureFeature : GameFeature
{
    public static readonly RemoteFeature<EndlessTreasureConfig> RemoteConfig = new("endless_config");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override ShopPackage? CreateShopPackage(string packageKind) =>
        packageKind == "Endless" ? new ShopEndlessTreasurePackage() : null;

    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new EndlessTreasureHandler());
}
