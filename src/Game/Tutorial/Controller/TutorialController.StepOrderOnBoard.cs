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
        SkipStepsOfOtherBalanceTestGroups();
        var nextIntroStep = SkipToNextIntroStep();
        if (nextIntroStep != null && nextIntroStep.Id <= FinalIntroStepOnBoard)
        {
            RequestNextIntroStep(nextIntroStep.Id == FirstMerge ? SecondsBeforeFirstStepOpens : 0);
            return;
        }
        SkipIntroSteps(FinalIntroStep);
        var doesFirstCloudDisappearAutomatically = PlayerSave.User.Level == 2;
        if (doesFirstCloudDisappearAutomatically)
            PlayerSave.CompleteTutorialStep(FirstClouds);
        RestartUnfinishedChestTutorial();
        var willBoardStepOpen = SkipDoneStepsAndFindDueStep() != null;
        if (!willBoardStepOpen)
            OpenAutoSpawnerPopupIfDue();
    }

    private void OpenAutoSpawnerPopupIfDue()
    {
        foreach (var item in BoardController.Items)
        {
            var isPopupOpened = TryOpenAutoSpawnerPopup(item);
            if (isPopupOpened)
                return;
        }
    }

    /// <summary>Opens the popup that explains the first auto spawner. The popup marks its step as completed when it appears.</summary>
    private bool TryOpenAutoSpawnerPopup(ItemController item)
    {
        if (Steps.Find(AutoSpawner) is not AutoSpawnerTutorialStep step || !step.CanOpenForItem(item) || IsStepPostponed(AutoSpawner))
            return false;
        Topics.SaveLastShown(step.MainStepOfTutorialTopic);
        step.ShowInstructions();
        return true;
    }

    /// <summary>Locks the chest again if the player left the chest tutorial before its end, so that the tutorial can start again.</summary>
    private void RestartUnfinishedChestTutorial()
    {
        if (PlayerSave.IsTutorialStepCompleted(SkipChest))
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

    private void StopUnlockingChest(ItemController chest)
    {
        chest.Charging.SetChestState(ChestState.WAITING);
        BoardController.ItemMarks.UpdateUnopenedChestMarks();
        BoardController.SavePlayerData();
    }

    /// <summary>
    /// Skips the steps that only players in the first balance group need. This cannot be done when the group is assigned, because a new
    /// player has no save yet.
    /// </summary>
    private void SkipStepsOfOtherBalanceTestGroups()
    {
        if (BalanceConfig.GetBalanceTestGroupNumber() == 0)
            return;
        PlayerSave.SkipTutorialStep(TwoGoals);
        BalanceLoader.SkipTutorialsOfBalanceTestGroupA(PlayerSave);
    }

    /// <summary>True if the step exists but cannot open yet. See <see cref="TutorialTopics.IsPostponed"/>.</summary>
    public bool IsStepPostponed(TutorialStepId stepId) => Steps.Find(stepId) is { } step && Topics.IsPostponed(step);

    private TutorialStepId GetMainStepOfTutorialTopic(TutorialStepBase step) =>
        FeatureTutorialSequence.IsNextStep(step.Config.Index)
            ? FeatureTutorialSequence.MainStepOfTutorialTopic
            : step.MainStepOfTutorialTopic;
}
