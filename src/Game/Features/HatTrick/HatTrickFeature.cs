namespace VevazAzovaz.RecurringEvents;

public class HatTrickFeature() : RecurringEventFeature<VeskHatTrickConfigItem>(FeatureIDs.HatTrick, "hat_trick_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskHatTrickConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new HatTrickHandler(player, new(mainConfig), remote.ExtraConfig);
}
