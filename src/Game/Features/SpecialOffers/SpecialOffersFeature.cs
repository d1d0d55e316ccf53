namespace RibbonRoom;

public sealed class SpecialOffersFeature : GameFeature
{
    public static readonly RemoteFeature<SpecialOffersConfig> RemoteConfig = new("offers", new() { DownloadLevel = 2 });

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override ShopPackage? CreateShopPackage(string packageKind) => packageKind == "Offer" ? new ShopSpecialOfferPackage() : null;

    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new SpecialOfferHandler());
}
