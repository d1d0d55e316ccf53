namespace RibbonRoom;

/// <summary>A trail of gifts that never ends; now and then a step has a price.</summary>
public sealed class EndlessTreasureFeature : GameFeature
{
    public static readonly RemoteFeature<BalanceEndlessConfigModel> Config = new("endless_config") { After = PrizeWheelFeature.Config };

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "Endless" ? new ShopEndlessPackage() : null;

    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new EndlessTreasureOfferHandler());
}
