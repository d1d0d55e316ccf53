namespace RibbonRoom;

public class HatTrickFeature() : RecurringEventFeature<HatTrickConfig>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        HatTrickConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new HatTrickHandler(playerSave, mainConfig, remoteConfig.ExtraConfig);
}
