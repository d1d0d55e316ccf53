namespace RibbonRoom;

public class GuessWhoFeature() : RecurringEventFeature<GuessWhoConfigItem>(FeatureIDs.GuessWho, "guess_who_config")
{
    public override void SetChapter(int chapter)
    {
        if (chapter > 0)
            Remote.GuessWho?.UseChapter = chapter;
    }

    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        GuessWhoConfigItem remote,
        RecurringEventConfigItem mainConfig
    ) => new GuessWhoHandler(player, mainConfig, remote.GuessWho ?? new());
}
