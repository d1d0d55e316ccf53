namespace RibbonRoom;

/// <summary>Shows the shop's three daily bundles on the home screen.</summary>
public sealed class DailyBundlesFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new DailyBundlesHandler());
}
