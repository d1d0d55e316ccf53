namespace RibbonRoom;

/// <summary>The weekend's offer, as the feature calendar plans it.</summary>
public sealed class SpecialOffersFeature : GameFeature
{
    public static readonly RemoteFeature<SpecialOffersConfig> Config = new("offers", new() { DownloadLevel = 2 })
    {
        After = RemoteFeatures.CollectReports,
    };

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "Offer" ? new ShopTieredOfferPackage() : null;

    public override void Start(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new SpecialOfferHandler());
}
