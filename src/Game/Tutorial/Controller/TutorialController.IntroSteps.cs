namespace RibbonRoom;

// Chooses the next step of the intro, which a new player plays on the first player level.
public sealed partial class TutorialController
{
    public const TutorialStepId FinalIntroStep = TutorialStepId.BackToBoard;

    /// <summary>The numbers of steps that followed the intro in earlier versions and no longer exist.</summary>
    private static readonly int[] StepNumbersRemovedFromGame = [22, 23, 24, 25, 26, 38, 39, 76, 77, 116];

    /// <summary>
    /// Returns the next step of the intro, or null if the intro is over. Marks steps as completed that are already done or do not exist.
    /// </summary>
    public TutorialStepBase? SkipToNextIntroStep()
    {
        for (var index = TutorialStepId.FirstMerge; index <= FinalIntroStep; index++)
        {
            if (PlayerSave.IsTutorialStepCompleted(index))
                continue;
            var step = FindStep(index);
            // Skips numbers without a step, and steps whose action was done just before the game closed.
            if (step != null && PlayerSave.User.Level == 1 && !step.WasActionDoneBeforeOpening())
                return step;
            PlayerSave.CompleteTutorialStep(index);
        }
        CompleteStepsRemovedFromGame();
        return null;
    }

    /// <summary>Marks removed steps as completed that directly follow the player's last completed step.</summary>
    private void CompleteStepsRemovedFromGame()
    {
        var nextNumber = PlayerSave.GetMaxCompletedTutorialStep() + 1;
        while (StepNumbersRemovedFromGame.Contains(nextNumber))
        {
            PlayerSave.CompleteTutorialStep(nextNumber);
            nextNumber++;
        }
    }

    /// <param name="delaySeconds">The seconds in which the player can only watch.</param>
    public void RequestNextIntroStep(float delaySeconds = 0)
    {
        if (StepsById.Count == 0 || ActiveStep != null)
            return;
        var nextStep = SkipToNextIntroStep();
        if (nextStep == null || !nextStep.IsRequiredScreenShown)
            return;
        RequestStepAsNext(nextStep.Id);
        _secondsBeforeNextStep = Math.Max(_secondsBeforeNextStep, delaySeconds);
        BlockInput(_secondsBeforeNextStep);
    }

    /// <summary>Marks the steps of the intro up to this one as completed, without showing them.</summary>
    public void SkipIntroSteps(TutorialStepId lastSkippedStep)
    {
        for (var index = TutorialStepId.FirstMerge; index <= lastSkippedStep; index++)
            PlayerSave.CompleteTutorialStep(index);
    }
}
