/*
 * Connects the mini board progression event to its remote config: FindConfigErrors reports configs
 * without rooms or without a main item set, and CreateEventHandler passes the MiniBoardProgression
 * part of the config to a new handler for the player's save.
 */
namespace RibbonRoom;

public class MiniBoardProgressionFeature()
    : RecurringEventFeature<MiniBoardProgressionConfigItem>(FeatureIDs.MiniBoardProgression, "mini_board_progression_config")
{
    protected override IEnumerable<string> FindConfigErrors(
        MiniBoardProgressionConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    )
    {
        // Both checks run, so one config can yield two errors.
        if (remoteConfig.MiniBoardProgression.InitialBoardDataList.Count == 0)
            yield return "the house has no room";
        if (remoteConfig.MiniBoardProgression.MainItemSetID == 0)
            yield return "nobody knows its furniture";
    }

    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        MiniBoardProgressionConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new MiniBoardProgressionHandler(playerSave, mainConfig, remoteConfig.MiniBoardProgression);
}
