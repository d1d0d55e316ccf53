/*
 * Ties the event's ID and config name to its handler, which gets a default config if
 * RemoteConfig.GuessWho is null.
 */
namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfig>(FeatureIDs.GuessWho, "guess_who_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new GuessWhoHandler(player, config, RemoteConfig.GuessWho ?? new());
}
