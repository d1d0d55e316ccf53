namespace VevazAzovaz.RecurringEvents;

/// <summary>Short cuts through the show.</summary>
internal static class HatTrickCheats
{
    [Cheat("Brings Hat Trick to a level and round", NeedsRestart = true)]
    public static void SetHatLevel(int level = 1, int round = 1)
    {
        var trick = Live.Features?.GetHandlerWithoutCheck<HatTrickHandler>(FeatureIDs.HatTrick)
            ?? throw new CheatRefusedException("Hat Trick does not run");
        if (level < 1 || level > trick.GetTotalLevelCount())
            throw new CheatRefusedException($"There are levels 1 to {trick.GetTotalLevelCount()}");
        trick.HatTrickExtraEntity.OnStepIncreased();
        trick.HatTrickExtraEntity.CycleCount = round - 1;
        trick.RecurringEventEntity.Step = level;
        EventBusRaiser.SaveBoard();
    }
}
