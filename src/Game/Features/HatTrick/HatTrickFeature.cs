namespace RibbonRoom;

public class HatTrickFeature() : RecurringEventFeature<HatTrickConfigItem>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        HatTrickConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new HatTrickHandler(player, mainConfig, remote.ExtraConfig);
}
