namespace RibbonRoom;

/// <summary>Chooses the next step of the intro, which a new player plays on the first player level.</summary>
public sealed class IntroStepOrder(Func<TutorialStepId, ITutorialStep?> findStep)
{
    public const TutorialStepId LastStep = TutorialStepId.BackToBoard;

    /// <summary>The numbers of steps that followed the intro in earlier versions and no longer exist.</summary>
    private static readonly int[] StepNumbersRemovedFromGame = [22, 23, 24, 25, 26, 38, 39, 76, 77, 116];

    private static PlayerSave Player => CurrentGame.Player!;

    /// <summary>True for the steps of the intro. They are numbered in the order in which they open.</summary>
    public static bool Contains(TutorialStepId step) => step <= LastStep;

    /// <summary>
    /// Returns the next step of the intro, or null if the intro is over. Marks steps as completed that are already done or do not exist.
    /// </summary>
    public ITutorialStep? SkipToNextStep()
    {
        for (var index = TutorialStepId.FirstMerge; index <= LastStep; index++)
        {
            if (Player.IsTutorialStepCompleted(index))
                continue;
            var step = findStep(index);
            // Skips numbers without a step, and steps whose action was done just before the game closed.
            if (step != null && Player.User.Level == 1 && !step.WasActionDoneBeforeOpening())
                return step;
            Player.CompleteTutorialStep(index);
        }
        CompleteStepsRemovedFromGame();
        return null;
    }

    /// <summary>Marks removed steps as completed that directly follow the player's last completed step.</summary>
    private void CompleteStepsRemovedFromGame()
    {
        var nextNumber = Player.GetMaxCompletedTutorialStep() + 1;
        while (StepNumbersRemovedFromGame.Contains(nextNumber))
        {
            Player.CompleteTutorialStep(nextNumber);
            nextNumber++;
        }
    }

    /// <summary>Marks the steps of the intro up to this one as completed, without showing them.</summary>
    public void SkipStepsUntil(TutorialStepId lastSkippedStep)
    {
        for (var index = TutorialStepId.FirstMerge; index <= lastSkippedStep; index++)
            Player.CompleteTutorialStep(index);
    }
}
