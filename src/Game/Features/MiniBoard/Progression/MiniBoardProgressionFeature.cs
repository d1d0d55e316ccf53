namespace VevazAzovaz.RecurringEvents;

public class MiniBoardProgressionFeature()
    : RecurringEventFeature<VeskMiniBoardProgressionConfigItem>(FeatureIDs.MiniBoardProgression, "mini_board_progression_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskMiniBoardProgressionConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new MiniBoardProgressionHandler(player, new(mainConfig), remote.MiniBoardProgression);
}
