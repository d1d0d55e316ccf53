/*
 * Registers the doll's house event under its feature ID and configuration name, names what a
 * configuration lacks, and builds the handler from it.
 */
namespace RibbonRoom;

public class MiniBoardProgressionFeature()
    : RecurringEventFeature<MiniBoardProgressionConfigItem>(FeatureIDs.MiniBoardProgression, "mini_board_progression_config")
{
    protected override IEnumerable<string> FindConfigErrors(MiniBoardProgressionConfigItem remote, RecurringEventConfigItem mainConfig)
    {
        // With no rooms, the handler's BoardIndex would be -1, and reading InitialLayout with it
        // would throw.
        if (remote.MiniBoardProgression.InitialBoardDataList.Count == 0)
            yield return "the house has no room";
        if (remote.MiniBoardProgression.MainItemSetID == 0)
            yield return "nobody knows its furniture";
    }

    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        MiniBoardProgressionConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new MiniBoardProgressionHandler(boardEntity, mainConfig, remote.MiniBoardProgression);
}
