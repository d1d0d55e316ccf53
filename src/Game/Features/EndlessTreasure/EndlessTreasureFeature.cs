namespace VevazAzovaz.TimedFeatures;

/// <summary>A trail of gifts that never ends; now and then a step has a price.</summary>
public sealed class EndlessTreasureFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new EndlessTreasureOfferHandler());
}
