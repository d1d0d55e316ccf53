namespace VevazAzovaz.Tutorial;

/// <summary>Chooses the step for a screen that has appeared, carries out triggers, and gives hints to an idle beginner.</summary>
public sealed partial class TutorialProcessHandler(TutorialController tutorial)
{
    private const int LastLinearBoardStep = 14;

    /// <summary>A new player sees the room in its own colours before the first dim.</summary>
    private const float FirstLookSeconds = 0.9f;

    /// <summary>On arrival at the board the first of these steps that is due opens. The others wait for their event or the next arrival.</summary>
    private static readonly int[] ArrivalOrder =
    [
        144,
        153,
        20,
        115,
        21,
        27,
        29,
        30,
        37,
        40,
        41,
        42,
        45,
        43,
        49,
        62,
        63,
        66,
        71,
        78,
        79,
        83,
        85,
        87,
        88,
        89,
        90,
        91,
        92,
        93,
        94,
        95,
        96,
        97,
        98,
        99,
        100,
        101,
        102,
        103,
        104,
        105,
        4000,
    ];

    private BoardController Board => tutorial.BoardController;
    private BoardEntity Player => tutorial.BoardEntity;

    public void ProcessMetaCameraActivation()
    {
        // The game was closed with the makeover list open.
        if (tutorial.FindNextTutorialStep()?.Index == 17)
            PopupManager.ShowMetaTaskOrNewCharacter(false, false, null, byItself: true);
        else
            tutorial.OpenTutorialStepIfAny();
    }

    public void ProcessGameplayCameraActivation()
    {
        ExcludeStepsOfGroupA();
        if (tutorial.FindNextTutorialStep() is { Index: <= LastLinearBoardStep } next)
        {
            tutorial.OpenTutorialStepIfAny(next.Index == 1 ? FirstLookSeconds : 0);
            return;
        }
        tutorial.SkipLinearSteps(TutorialController.LastLinearStep);
        // The first cloud parts by itself as the player arrives.
        if (Player.User.Level == 2)
            Player.AddToCompletedTutorials(28);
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
        if (tutorial.GetTutorialStep(64) is not AutoSpawnerStep step || !step.IsReadyToOpen(item) || tutorial.MustWait(64))
            return false;
        tutorial.NoteTopic(step.Topic);
        step.OpenStep();
        return true;
    }

    public void RestartChestRun()
    {
        if (tutorial.ActiveTutorialStep != null)
            return;
        ResetChestRun();
        tutorial.Request(79);
    }

    /// <summary>A chest lesson that was broken off begins again with a locked chest.</summary>
    private void ResetChestRun()
    {
        if (Player.IsTutorialStepCompleted(81) || TutorialStepBase.Find(TutorialStepFactory.LessonChest) is not { } chest)
            return;
        if (!(Player.RemoveFromCompletedTutorials(79) | Player.RemoveFromCompletedTutorials(80)))
            return;
        if (chest.Entity.ChestState != ChestState.CHARGING)
            return;
        chest.Entity.SetChestState(chest, ChestState.WAITING, (BoardItemChestSpawner)chest.Data, false, false);
        Board.ArrangeTreasureBoxNotifsOnBoard(null);
        Board.Save();
    }

    /// <summary>Some steps are only for the first balance group. A new player had no record yet when the group was dealt.</summary>
    private void ExcludeStepsOfGroupA()
    {
        if (VeskModelBalanceConfig.GetBalanceGroup() == 0)
            return;
        Player.AddToCompletedTutorials(27, excludeStep: true);
        VeskBalanceHandler.ArrangeTutorials(Player);
    }
}
