/*
 * Binds the rush's id and configuration key to RushHandler; the base class decides when to start
 * it.
 */
namespace RibbonRoom;

public class RushFeature() : RecurringEventFeature<RecurringEventMainConfig>(FeatureIDs.Rush, "orlans_rush_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new RushHandler(player, config);
}
