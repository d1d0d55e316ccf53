namespace RibbonRoom;

/// <summary>Brings the day's three bundles home: an icon with a clock, and a popup. The shop chooses what is in them.</summary>
public sealed class DailyBundlesFeature : GameFeature
{
    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new DailyBundlesHandler());
}
