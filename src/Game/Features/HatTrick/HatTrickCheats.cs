/*
 * Changes the saved progress of an active Hat Trick event for testing. SetHatLevel edits it
 * directly, while ResetHatTrick passes its edit to ChangeSavedEvent. Both paths clear the opened
 * hats when the level changes, since their indexes belong to one level, and request a save.
 */
namespace RibbonRoom;

internal static class HatTrickCheats
{
    [Cheat("Jumps to a level and round of Hat Trick", NeedsRestart = true)]
    public static void SetHatLevel(int level = 1, int round = 1)
    {
        var trick = (HatTrickHandler)RecurringEventCheats.FindHandlerOfStartedEvent(FeatureIDs.HatTrick);
        if (level < 1 || level > trick.GetEventLevelCount())
            throw new CheatRefusedException($"There are levels 1 to {trick.GetEventLevelCount()}");
        trick.SavedHatTrick.ClearOpenedHatsAndFoundRewards();
        // CycleCount counts completed rounds, so round 1 is stored as 0 and round 3 as 2.
        trick.SavedHatTrick.CycleCount = round - 1;
        trick.Progress.JumpToStep(level, trick.Progress.PointsInCurrentStep);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Restarts Hat Trick, without sticks and opened hats", NeedsRestart = true)]
    public static void ResetHatTrick()
    {
        ChangeSavedEvent(trick =>
        {
            trick.CurrentRun.SavedEvent.EventCurrency = 0;
            trick.Progress.JumpToStep(1, points: 0);
        });
        // A new entity also drops the completed rounds, the count of bar fillings and the saved
        // grand prize.
        CurrentGame.Player!.FeatureEntity.HatTrickExtraEntity = new();
    }

    /// <summary>Changes the saved data of the event. The list of opened hats is cleared if the level changes.</summary>
    internal static void ChangeSavedEvent(Action<HatTrickHandler> change)
    {
        var trick = CurrentGame.Features?.GetHandler<HatTrickHandler>() ?? throw new CheatRefusedException("Hat Trick is not active now");
        var level = trick.Progress.CurrentStepNumber;
        change(trick);
        if (trick.Progress.CurrentStepNumber != level)
            trick.SavedHatTrick.ClearOpenedHatsAndFoundRewards();
        EventRaiser.RequestPlayerDataSave();
    }
}
