/*
 * Creates the Hat Trick handler for a player's save, handing it the event's own ExtraConfig too.
 */
namespace RibbonRoom;

public class HatTrickFeature() : RecurringEventFeature<HatTrickConfig>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new HatTrickHandler(player, config, RemoteConfig.ExtraConfig);
}
