using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// What a screen has to teach. On the board lessons are found, not asked for: whoever writes one adds its place in the list.
public sealed partial class TutorialController
{
    private const TutorialIndex LastLinearBoardStep = GoHome;

    /// <summary>A new player sees the room in its own colours before the first dim.</summary>
    private const float FirstLookSeconds = 0.9f;

    /// <summary>Most urgent first. Whenever the player is free on the board, the first that may begin does.</summary>
    private static readonly TutorialIndex[] BoardLessons =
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
    private readonly HashSet<TutorialIndex> _left = [];

    /// <summary>Whether the board is about to teach something.</summary>
    public bool IsBoardLessonDue => ActiveTutorialStep == null && FindBoardLesson() != null;

    public void Leave(TutorialIndex index)
    {
        if (GetTutorialStep(index) is { } step)
            _left.Add(SubjectOf(step));
    }

    private static TutorialIndex SubjectOf(TutorialStepBase step) => step.Topic == None ? step.Index : step.Topic;

    /// <summary>What she has found out alone is noted in passing.</summary>
    private TutorialStepBase? FindBoardLesson()
    {
        if (
            !CurrentGame.IsBoardShown
            || BoardController.IsEventBoard
            || BoardController.GetBoardTaskController() is not { IsServing: false }
            || !BoardEntity.IsTutorialStepCompleted(LastLinearStep)
        )
            return null;
        foreach (var index in BoardLessons)
            if (GetTutorialStep(index) is { } step && IsDue(step) && !MustWait(index))
                return step;
        return null;
    }

    private bool IsDue(TutorialStepBase step)
    {
        if (!step.IsNonCompletedAndPreconditionSatisfied())
            return false;
        if (step.IsKnown?.Invoke() != true)
            return step.IsReadyToOpen();
        step.AddComplete();
        return false;
    }

    private void BeginAtHome()
    {
        // The game was closed with the makeover list open.
        if (FindNextTutorialStep()?.Index == FirstMakeover)
            MetaTasksPopup.Open(byItself: true);
        else
            OpenTutorialStepIfAny();
    }

    private void BeginOnBoard()
    {
        if (TutorialSteps.Count == 0 || ActiveTutorialStep != null)
            return;
        ExcludeStepsOfGroupA();
        if (FindNextTutorialStep() is { Index: <= LastLinearBoardStep } next)
        {
            OpenTutorialStepIfAny(next.Index == FirstMerge ? FirstLookSeconds : 0);
            return;
        }
        SkipLinearSteps(LastLinearStep);
        // The first cloud parts by itself as the player arrives.
        if (BoardEntity.User.Level == 2)
            BoardEntity.AddToCompletedTutorials(FirstClouds);
        ResetChestRun();
        if (FindBoardLesson() != null)
            return;
        foreach (var item in BoardController.Items)
            if (OfferAutoSpawnerPopup(item))
                return;
    }

    /// <summary>The first auto spawner is explained by a popup, which records the step when it shows.</summary>
    private bool OfferAutoSpawnerPopup(ItemController item)
    {
        if (GetTutorialStep(AutoSpawner) is not AutoSpawnerStep step || !step.IsReadyToOpen(item) || MustWait(AutoSpawner))
            return false;
        NoteTopic(step.Topic);
        step.Arrange();
        return true;
    }

    /// <summary>A chest lesson that was broken off begins again with a locked chest.</summary>
    private void ResetChestRun()
    {
        if (BoardEntity.IsTutorialStepCompleted(SkipChest) || TutorialStepBase.Find(TutorialStepFactory.LessonChest) is not { } chest)
            return;
        if (!(BoardEntity.RemoveFromCompletedTutorials(SelectChest) | BoardEntity.RemoveFromCompletedTutorials(UnlockChest)))
            return;
        if (chest.Entity.ChestState != ChestState.CHARGING)
            return;
        chest.SetChestState(ChestState.WAITING);
        BoardController.MarkWaitingChests();
        BoardController.Save();
    }

    /// <summary>Some steps are only for the first balance group. A new player had no record yet when the group was dealt.</summary>
    private void ExcludeStepsOfGroupA()
    {
        if (BalanceConfig.GetBalanceGroup() == 0)
            return;
        BoardEntity.ExcludeTutorial(TwoGoals);
        BalanceHandler.ArrangeTutorials(BoardEntity);
    }
}
