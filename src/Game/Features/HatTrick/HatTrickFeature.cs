namespace RibbonRoom;

public class HatTrickFeature() : RecurringEventFeature<HatTrickConfigItem>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase CreateEventHandler(
        BoardEntity boardEntity,
        HatTrickConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new HatTrickHandler(boardEntity, mainConfig, remoteConfig.ExtraConfig);
}
