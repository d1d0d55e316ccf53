using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Finds the steps that are due on a screen.
public sealed partial class TutorialController
{
    private const TutorialStepId FinalIntroStepOnBoard = GoHome;

    /// <summary>The delay before the first step opens and dims the screen.</summary>
    private const float SecondsBeforeFirstStepOpens = 0.9f;

    /// <summary>
    /// True if a step of the board is about to open. Also marks steps as completed that the player has already done without the tutorial.
    /// </summary>
    public bool IsBoardStepDue() => ActiveStep == null && SkipDoneStepsAndFindDueStep() != null;

    public void DismissStepsOfSameTopic(TutorialStepId stepId)
    {
        if (Steps.Find(stepId) is { } step)
            Topics.Dismiss(step);
    }

    /// <summary>
    /// Returns the most urgent step that can open now. Marks steps as completed that the player has already done without the tutorial.
    /// </summary>
    private TutorialStepBase? SkipDoneStepsAndFindDueStep()
    {
        if (!CurrentGame.IsBoardShown || BoardController.IsEventBoard)
            return null;
        if (BoardController.ScreenParts.GetCustomerTaskController() is not { IsCompletingTask: false })
            return null;
        if (!PlayerSave.IsTutorialStepCompleted(FinalIntroStep))
            return null;
        return (TutorialStepBase?)_boardSteps.SkipDoneStepsAndFindDueStep();
    }

    private void OnHomeScreenShown()
    {
        var nextIntroStep = SkipToNextIntroStep();
        // If the player closed the game while the makeover list was open, the list opens again.
        if (nextIntroStep?.Id == FirstMakeover)
            MakeoverTaskPopup.Open(isAutomatic: true);
        else
            RequestNextIntroStep();
    }

    private void OnBoardShown()
    {
        if (Steps.IsEmpty || ActiveStep != null)
            return;
        SavedTutorialRepair.SkipStepsOfOtherBalanceTestGroups();
        var nextIntroStep = SkipToNextIntroStep();
        if (nextIntroStep != null && nextIntroStep.Id <= FinalIntroStepOnBoard)
        {
            RequestNextIntroStep(nextIntroStep.Id == FirstMerge ? SecondsBeforeFirstStepOpens : 0);
            return;
        }
        SkipIntroSteps(FinalIntroStep);
        SavedTutorialRepair.SkipFirstCloudsAtPlayerLevelTwo();
        SavedTutorialRepair.RestartUnfinishedChestTutorial();
        var willBoardStepOpen = SkipDoneStepsAndFindDueStep() != null;
        if (!willBoardStepOpen)
            AutoSpawnerStep?.TryOpenPopupForAnyItem();
    }

    /// <summary>True if the step exists but cannot open yet. See <see cref="TutorialTopics.IsPostponed"/>.</summary>
    public bool IsStepPostponed(TutorialStepId stepId) => Steps.Find(stepId) is { } step && Topics.IsPostponed(step);
}
