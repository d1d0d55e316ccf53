namespace RibbonRoom;

/// <summary>Shows the shop's three daily bundles at home, with an icon and a popup. The shop chooses their contents.</summary>
public sealed class DailyBundlesFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, BoardEntity player) => features.StartHandler(new DailyBundlesHandler());
}
