namespace RibbonRoom;

/// <summary>The season pass: for four weeks, points from completed tasks unlock rewards.</summary>
public sealed partial class SeasonPassFeature : GameFeature
{
    public static readonly RemoteFeature<SeasonPassConfig> RemoteConfig = new("season_pass_config");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override ShopPackage? CreateShopPackage(string packageKind) => packageKind == "SeasonPass" ? new ShopSeasonPassPackage() : null;

    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new SeasonPassHandler());
}
