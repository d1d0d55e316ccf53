namespace RibbonRoom;

public class HatTrickFeature() : RecurringEventFeature<HatTrickConfigItem>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        HatTrickConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new HatTrickHandler(boardEntity, mainConfig, remote.ExtraConfig);
}
