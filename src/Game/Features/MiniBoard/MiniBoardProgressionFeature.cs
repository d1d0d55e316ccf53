/*
 * Connects the recurring event to its remote configuration by checking that configuration for
 * errors and handing it to a new handler.
 */
namespace RibbonRoom;

public class MiniBoardProgressionFeature()
    : RecurringEventFeature<MiniBoardProgressionConfig>(FeatureIDs.MiniBoardProgression, "mini_board_progression_config")
{
    protected override IEnumerable<string> FindConfigErrors(RecurringEventMainConfig config)
    {
        // The handler limits its room index to the room count minus one, so without rooms the
        // index would be -1 and reading InitialLayout would fail.
        if (RemoteConfig.MiniBoardProgression.InitialBoardDataList.Count == 0)
            yield return "the house has no room";
        if (RemoteConfig.MiniBoardProgression.MainItemSetID == 0)
            yield return "nobody knows its furniture";
    }

    protected override RecurringEventHandlerBase CreateEventHandler(PlayerSave player, RecurringEventMainConfig config) =>
        new MiniBoardProgressionHandler(player, config, RemoteConfig.MiniBoardProgression);
}
