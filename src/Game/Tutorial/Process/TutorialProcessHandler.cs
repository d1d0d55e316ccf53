using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

/// <summary>Chooses the step for a screen that has appeared, carries out triggers, and gives hints to an idle beginner.</summary>
public sealed partial class TutorialProcessHandler(TutorialController tutorial)
{
    private const TutorialIndex LastLinearBoardStep = GoHome;

    /// <summary>A new player sees the room in its own colours before the first dim.</summary>
    private const float FirstLookSeconds = 0.9f;

    /// <summary>On arrival at the board the first of these steps that is due opens. The others wait for their event or the next arrival.</summary>
    public static readonly TutorialIndex[] ArrivalOrder =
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

    private BoardController Board => tutorial.BoardController;
    private BoardEntity Player => tutorial.BoardEntity;

    public void ProcessMetaCameraActivation()
    {
        // The game was closed with the makeover list open.
        if (tutorial.FindNextTutorialStep()?.Index == FirstMakeover)
            MetaTasksPopup.Open(byItself: true);
        else
            tutorial.OpenTutorialStepIfAny();
    }

    public void ProcessGameplayCameraActivation()
    {
        ExcludeStepsOfGroupA();
        if (tutorial.FindNextTutorialStep() is { Index: <= LastLinearBoardStep } next)
        {
            tutorial.OpenTutorialStepIfAny(next.Index == FirstMerge ? FirstLookSeconds : 0);
            return;
        }
        tutorial.SkipLinearSteps(TutorialController.LastLinearStep);
        // The first cloud parts by itself as the player arrives.
        if (Player.User.Level == 2)
            Player.AddToCompletedTutorials(FirstClouds);
        ResetChestRun();
        if (tutorial.RequestFirst(ArrivalOrder))
            return;
        foreach (var item in Board.Items)
            if (OfferAutoSpawnerPopup(item))
                return;
    }

    /// <summary>The first auto spawner is explained by a popup, which records the step when it shows.</summary>
    public bool OfferAutoSpawnerPopup(ItemController item)
    {
        if (
            tutorial.GetTutorialStep(AutoSpawner) is not AutoSpawnerStep step
            || !step.IsReadyToOpen(item)
            || tutorial.MustWait(AutoSpawner)
        )
            return false;
        tutorial.NoteTopic(step.Topic);
        step.Arrange();
        return true;
    }

    public void RestartChestRun()
    {
        if (tutorial.ActiveTutorialStep != null)
            return;
        ResetChestRun();
        if (!NoteSelection())
            tutorial.Request(SelectChest);
    }

    /// <summary>Who has selected the lesson's chest alone is shown at once how to unlock it.</summary>
    public bool NoteSelection()
    {
        if (Player.IsTutorialStepCompleted(UnlockChest) || Board.SelectedPosition?.Item?.ToItemInfo() != TutorialStepFactory.LessonChest)
            return false;
        if (!tutorial.HasTarget(UnlockChest) || tutorial.MustWait(UnlockChest))
            return false;
        tutorial.AddComplete(SelectChest);
        tutorial.Request(UnlockChest);
        return true;
    }

    /// <summary>A chest lesson that was broken off begins again with a locked chest.</summary>
    private void ResetChestRun()
    {
        if (Player.IsTutorialStepCompleted(SkipChest) || TutorialStepBase.Find(TutorialStepFactory.LessonChest) is not { } chest)
            return;
        if (!(Player.RemoveFromCompletedTutorials(SelectChest) | Player.RemoveFromCompletedTutorials(UnlockChest)))
            return;
        if (chest.Entity.ChestState != ChestState.CHARGING)
            return;
        chest.SetChestState(ChestState.WAITING);
        Board.MarkWaitingChests();
        Board.Save();
    }

    /// <summary>Some steps are only for the first balance group. A new player had no record yet when the group was dealt.</summary>
    private void ExcludeStepsOfGroupA()
    {
        if (BalanceConfig.GetBalanceGroup() == 0)
            return;
        Player.ExcludeTutorial(TwoGoals);
        BalanceHandler.ArrangeTutorials(Player);
    }
}
