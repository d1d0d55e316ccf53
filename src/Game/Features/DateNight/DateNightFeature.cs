/*
 * Ties the date night event's ID to its remote config and creates the event's handler for a
 * player.
 */
namespace RibbonRoom;

public class DateNightFeature() : RecurringEventFeature<RecurringEventMainConfig>(FeatureIDs.DateNight, "orlans_date_night_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new DateNightHandler(player, config);
}
