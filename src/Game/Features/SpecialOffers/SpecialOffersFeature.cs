namespace VevazAzovaz.TimedFeatures;

/// <summary>The weekend's offer, as the feature calendar plans it.</summary>
public sealed class SpecialOffersFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new AddressableSpecialOfferHandler());
}
