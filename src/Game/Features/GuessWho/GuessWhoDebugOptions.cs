public sealed partial class DebugOptions
{
    private const string GuessWhoMenuGroup = "51-RE_GuessWho";

    [Option(GuessWhoMenuGroup, Max = 150)]
    public int GuessWhoHammerCount
    {
        get => CurrentGame.Features?.GetHandler<GuessWhoHandler>()?.GetEventCurrencyAmount() ?? 0;
        set => GuessWhoCheats.SetHammers(value);
    }

    /// <summary>The number of the current wall in the Guess Who event. Changing it restarts the game with an unbroken wall.</summary>
    [Option(GuessWhoMenuGroup, Min = 1, Max = 12)]
    public int GuessWhoHStep
    {
        get => CurrentGame.Player?.FeatureEntity.RecurringEventEntities?.Find(record => record.ID == FeatureIDs.GuessWho)?.Step ?? 1;
        set => RunCheatAndRestartApp(() => GuessWhoCheats.SetWall(value));
    }

    [Option(GuessWhoMenuGroup)]
    public void GuessWhoResetEntity() => RunCheatAndRestartApp(() => RecurringEventCheats.ForgetEvent(FeatureIDs.GuessWho));
}
