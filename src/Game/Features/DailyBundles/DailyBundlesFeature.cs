namespace RibbonRoom;

/// <summary>
/// Shows the three daily bundles of the shop on the home screen, with an icon and a popup. The shop chooses their contents.
/// </summary>
public sealed class DailyBundlesFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new DailyBundlesHandler());
}
