/*
 * Sets up Galactic Dream as a recurring event, whose handler gets default extra settings if the
 * config has none.
 */
namespace RibbonRoom;

public class GalacticDreamFeature() : RecurringEventFeature<GalacticDreamConfig>(FeatureIDs.GalacticDream, "galactic_dream_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new GalacticDreamHandler(player, config, RemoteConfig.ExtraConfig ?? new());
}
