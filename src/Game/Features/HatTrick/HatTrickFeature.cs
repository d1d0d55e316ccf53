namespace RibbonRoom;

public class HatTrickFeature() : RecurringEventFeature<HatTrickConfigItem>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        HatTrickConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new HatTrickHandler(playerSave, mainConfig, remoteConfig.ExtraConfig);
}
