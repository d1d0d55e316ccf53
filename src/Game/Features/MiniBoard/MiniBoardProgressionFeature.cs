namespace RibbonRoom;

public class MiniBoardProgressionFeature()
    : RecurringEventFeature<MiniBoardProgressionConfig>(FeatureIDs.MiniBoardProgression, "mini_board_progression_config")
{
    protected override IEnumerable<string> FindConfigErrors(MiniBoardProgressionConfig remoteConfig, RecurringEventMainConfig mainConfig)
    {
        if (remoteConfig.MiniBoardProgression.InitialBoardDataList.Count == 0)
            yield return "the house has no room";
        if (remoteConfig.MiniBoardProgression.MainItemSetID == 0)
            yield return "nobody knows its furniture";
    }

    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        MiniBoardProgressionConfig remoteConfig,
        RecurringEventMainConfig mainConfig
    ) => new MiniBoardProgressionHandler(playerSave, mainConfig, remoteConfig.MiniBoardProgression);
}
