namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfigItem>(FeatureIDs.GuessWho, "guess_who_config")
{
    public override void OnChapterPlanned(int chapter)
    {
        if (chapter > 0)
            RemoteConfig.GuessWho?.UseChapter = chapter;
    }

    protected override RecurringEventHandlerBase CreateHandler(
        BoardEntity boardEntity,
        GuessWhoConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new GuessWhoHandler(boardEntity, mainConfig, remote.GuessWho ?? new());
}
