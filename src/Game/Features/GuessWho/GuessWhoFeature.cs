namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfigItem>(FeatureIDs.GuessWho, "guess_who_config")
{
    public override void OnNextEventRunScheduled(int storyChapterNumber)
    {
        if (storyChapterNumber > 0)
            RemoteConfigValue.GuessWho?.UseChapter = storyChapterNumber;
    }

    protected override RecurringEventHandlerBase CreateEventHandler(
        PlayerSave playerSave,
        GuessWhoConfigItem remoteConfig,
        RecurringEventConfigItem mainConfig
    ) => new GuessWhoHandler(playerSave, mainConfig, remoteConfig.GuessWho ?? new());
}
