using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Finds the next tutorial step of the board. Each new step of the board must be added to the list in this class.</summary>
public sealed class BoardStepOrder(TutorialTopics topics, Func<TutorialStepId, ITutorialStep?> findStep)
{
    /// <summary>The steps of the board, most urgent first. When the player is idle, the first step that is ready opens.</summary>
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

    /// <summary>
    /// Returns the most urgent step that can open now. Marks steps as completed that the player has already done without the tutorial.
    /// </summary>
    public ITutorialStep? SkipDoneStepsAndFindDueStep()
    {
        foreach (var stepId in BoardStepsByPriority)
        {
            var step = findStep(stepId);
            if (step == null || !step.IsUnlockedAndNotCompleted())
                continue;
            if (step.IsBoardActionAlreadyDone())
            {
                step.MarkCompleted();
                continue;
            }
            if (step.IsConditionMetAndTargetOnScreen() && !topics.IsPostponed(step))
                return step;
        }
        return null;
    }
}
