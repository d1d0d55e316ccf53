using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Corrects which steps are saved as completed, before the next step is chosen.</summary>
public static class SavedTutorialRepair
{
    private const int MaxEarlyTutorialStepId = 126;

    private static BoardController Board => CurrentGame.ShownBoard!;
    private static PlayerSave PlayerSave => CurrentGame.Player!;

    /// <summary>
    /// Skips the steps that only players in the first balance group need. This cannot be done when the group is assigned, because a new
    /// player has no save yet.
    /// </summary>
    public static void SkipStepsOfOtherBalanceTestGroups()
    {
        if (BalanceConfig.GetBalanceTestGroupNumber() == 0)
            return;
        PlayerSave.SkipTutorialStep(TwoGoals);
        BalanceLoader.SkipTutorialsOfBalanceTestGroupA(PlayerSave);
    }

    /// <summary>Skips the step about the first cloud if the cloud disappears automatically.</summary>
    public static void SkipFirstCloudsAtPlayerLevelTwo()
    {
        if (PlayerSave.User.Level == 2)
            PlayerSave.CompleteTutorialStep(FirstClouds);
    }

    /// <summary>Locks the chest again if the player left the chest tutorial before its end, so that the tutorial can start again.</summary>
    public static void RestartUnfinishedChestTutorial()
    {
        if (!Tutorials.IsStepPending(SkipChest))
            return;
        var chest = TutorialStepBase.FindUsableItem(TutorialStepFactory.TutorialChest);
        if (chest == null)
            return;
        var wasSelected = PlayerSave.ResetTutorialStep(SelectChest);
        var wasUnlocked = PlayerSave.ResetTutorialStep(UnlockChest);
        var hadBegun = wasSelected || wasUnlocked;
        if (!hadBegun || chest.Entity.ChestState != ChestState.CHARGING)
            return;
        StopUnlockingChest(chest);
    }

    private static void StopUnlockingChest(ItemController chest)
    {
        chest.Charging.SetChestState(ChestState.WAITING);
        Board.SavePlayerData();
    }

    /// <summary>
    /// Completes the last step about bubbles if the player closed the game during it. Does nothing if the player has closed the tutorial,
    /// so that the first bubble stays free.
    /// </summary>
    public static void CompleteInterruptedBubbleTutorial(PlayerSave playerSave)
    {
        var wasInterrupted = playerSave.IsTutorialStepCompleted(Bubble) && !playerSave.IsTutorialStepCompleted(PopBubble);
        if (wasInterrupted && !playerSave.HasClosedTutorialTopic(Bubble))
            playerSave.CompleteTutorialStep(PopBubble);
    }

    /// <summary>Completes the steps of the first levels for an experienced player who joins the balance test.</summary>
    public static void CompleteEarlyTutorialSteps(PlayerSave playerSave)
    {
        var earlySteps = Enumerable.Range(1, MaxEarlyTutorialStepId).Select(step => (TutorialStepId)step);
        foreach (var step in earlySteps.Except([NewCharacterSpeaks, CharacterLovesRoom]))
            playerSave.CompleteTutorialStep(step);
    }
}
