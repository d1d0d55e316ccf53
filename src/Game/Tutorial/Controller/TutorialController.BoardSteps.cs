using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// What a screen has to teach. On the board lessons are found, not asked for: whoever writes one adds its place in the list.
public sealed partial class TutorialController
{
    private const TutorialStepId LastIntroStepOnBoard = GoHome;

    /// <summary>A new player sees the room in its own colours before the first dim.</summary>
    private const float FirstStepDelaySeconds = 0.9f;

    /// <summary>Most urgent first. Whenever the player is free on the board, the first that may begin does.</summary>
    private static readonly TutorialStepId[] BoardStepsByPriority =
    [
        OpenBagForArchive,
        AvatarAgain,
        FirstJelly,
        MergeTotes,
        Avatar,
        TwoGoals,
        TakeFirstBox,
        OpenFirstBox,
        Collectable,
        EmptySpawner,
        StoreItem,
        OpenBag,
        Bubble,
        RemoveItem,
        BathroomBox,
        SecondSpawner,
        GoalChain,
        GardenBox,
        CoffeeBox,
        TakeChest,
        SelectChest,
        UnlockChest,
        SkipChest,
        SewingBox,
        SnackBox,
        SewingThread,
        AskSewingMachine,
        FeedSewingMachine,
        AskSewingMachineAgain,
        SewingBead,
        FeedSewingMachineAgain,
        AskSewingMachineLast,
        SewingLastPiece,
        FeedSewingMachineLast,
        UseSewingMachine,
        SewingMachineStartsOver,
        GetToken,
        SelectToken,
        InsertToken,
        UseVendingMachine,
        VendingMachineCharge,
        MergeTokens,
        TopUpVendingMachine,
        VendingMachineBar,
        LaterBox,
    ];

    /// <summary>What she has turned away from stays away until she has been elsewhere.</summary>
    private readonly HashSet<TutorialStepId> _dismissedTopics = [];

    /// <summary>Whether the board is about to teach something.</summary>
    public bool IsBoardTutorialDue => ActiveStep == null && SkipKnownStepsAndFindDueBoardStep() != null;

    public void DismissTopicOfStep(TutorialStepId stepId)
    {
        if (FindStep(stepId) is { } step)
            _dismissedTopics.Add(GetTopicOrStepId(step));
    }

    private static TutorialStepId GetTopicOrStepId(TutorialStepBase step) => step.Topic == None ? step.Id : step.Topic;

    /// <summary>What she has found out alone is noted in passing.</summary>
    private TutorialStepBase? SkipKnownStepsAndFindDueBoardStep()
    {
        if (!CurrentGame.IsBoardShown || BoardController.IsEventBoard)
            return null;
        if (BoardController.GetBoardTaskController() is not { IsCompletingTask: false })
            return null;
        if (!BoardEntity.IsTutorialStepCompleted(LastIntroStep))
            return null;
        foreach (var stepId in BoardStepsByPriority)
        {
            var step = FindStep(stepId);
            if (step == null || !step.IsUnlockedAndNotCompleted())
                continue;
            if (step.IsAlreadyDone?.Invoke() == true)
            {
                step.MarkCompleted();
                continue;
            }
            if (step.IsReadyToOpen() && !MustStepWait(stepId))
                return step;
        }
        return null;
    }

    private void OnHomeScreenShown()
    {
        var nextIntroStep = FindNextIntroStep();
        // The game was closed with the makeover list open.
        if (nextIntroStep?.Id == FirstMakeover)
            MetaTasksPopup.Open(isAutomatic: true);
        else
            RequestNextIntroStep();
    }

    private void OnBoardShown()
    {
        if (StepsById.Count == 0 || ActiveStep != null)
            return;
        SkipStepsForOtherBalanceGroups();
        var nextIntroStep = FindNextIntroStep();
        if (nextIntroStep != null && nextIntroStep.Id <= LastIntroStepOnBoard)
        {
            RequestNextIntroStep(nextIntroStep.Id == FirstMerge ? FirstStepDelaySeconds : 0);
            return;
        }
        SkipIntroSteps(LastIntroStep);
        // The first cloud parts by itself as the player arrives.
        if (BoardEntity.User.Level == 2)
            BoardEntity.CompleteTutorialStep(FirstClouds);
        RestartUnfinishedChestTutorial();
        var dueStep = SkipKnownStepsAndFindDueBoardStep();
        if (dueStep != null)
            return;
        foreach (var item in BoardController.Items)
        {
            var isPopupOpened = TryOpenAutoSpawnerPopup(item);
            if (isPopupOpened)
                return;
        }
    }

    /// <summary>The first auto spawner is explained by a popup, which records the step when it shows.</summary>
    private bool TryOpenAutoSpawnerPopup(ItemController item)
    {
        if (FindStep(AutoSpawner) is not AutoSpawnerStep step || !step.IsReadyToOpen(item) || MustStepWait(AutoSpawner))
            return false;
        SaveLastTopic(step.Topic);
        step.ShowGuide();
        return true;
    }

    /// <summary>A chest lesson that was broken off begins again with a locked chest.</summary>
    private void RestartUnfinishedChestTutorial()
    {
        if (BoardEntity.IsTutorialStepCompleted(SkipChest))
            return;
        var chest = TutorialStepBase.FindUsableItem(TutorialStepFactory.TutorialChest);
        if (chest == null)
            return;
        var wasSelected = BoardEntity.ResetTutorialStep(SelectChest);
        var wasUnlocked = BoardEntity.ResetTutorialStep(UnlockChest);
        var hadBegun = wasSelected || wasUnlocked;
        if (!hadBegun || chest.Entity.ChestState != ChestState.CHARGING)
            return;
        chest.SetChestState(ChestState.WAITING);
        BoardController.UpdateUnopenedChestMarks();
        BoardController.Save();
    }

    /// <summary>Some steps are only for the first balance group. A new player had no record yet when the group was dealt.</summary>
    private void SkipStepsForOtherBalanceGroups()
    {
        if (BalanceConfig.GetBalanceGroup() == 0)
            return;
        BoardEntity.SkipTutorialStep(TwoGoals);
        BalanceHandler.ExcludeTutorialsOfGroupA(BoardEntity);
    }
}
