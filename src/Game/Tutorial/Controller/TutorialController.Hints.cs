using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Shows hints between the steps, such as a hand that points at a completed task.
public sealed partial class TutorialController
{
    private const int FramesBetweenHintChecks = 5,
        MaxPlayerLevelForSpawnerHint = 2;
    private const float IdleSecondsBeforeHint = 2;

    /// <summary>The hints for boxes, newest box first. A hint for one box completes the hints for all older boxes.</summary>
    private static readonly TutorialStepId[] StepsPointingAtBoxes =
    [
        SnackBoxHint,
        SewingBoxHint,
        CoffeeBoxHint,
        GardenBoxHint,
        BathroomBoxHint,
        LaterBoxHint,
    ];

    private static readonly int[] ItemSetIdsOfSpawnersWithHint = [ItemSetIDs.SportsBag, ItemSetIDs.MakeUpBag];

    private int _framesSinceHintCheck;
    private TaskCardController? _taskCardWithHint;
    private float _secondsSinceHintCheck;

    private void UpdateHints(bool canShowHints)
    {
        _secondsSinceHintCheck += Time.DeltaSeconds;
        var isIdle = GameRoot.Instance.PointerPressTracker.IsIdleForSeconds(IdleSecondsBeforeHint);
        _framesSinceHintCheck++;
        var isCheckDue = !isIdle || _framesSinceHintCheck >= FramesBetweenHintChecks;
        if (!isCheckDue)
            return;

        var target = canShowHints && IsBoardReadyForHint() ? ChooseHintTargetAndScrollToTask(isIdle) : null;
        if (target != null)
            Overlay.ShowTapGesture(target);
        else
            Overlay.Hand.Hide();
        _framesSinceHintCheck = 0;
        _secondsSinceHintCheck = 0;
    }

    private bool IsBoardReadyForHint() =>
        CurrentGame.IsBoardShown
        && GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && ScreenIdleCheck.IsScreenIdleWithoutPopup
        && !AreHintsBlocked;

    private Node? ChooseHintTargetAndScrollToTask(bool isPlayerIdle)
    {
        var doneButtonHint = BoardController.ScreenParts.GetCustomerTaskController()?.UpdateDoneButtonHint(_secondsSinceHintCheck)
            ?? default;
        var card = doneButtonHint.TaskCard;
        if (card != null)
        {
            // Once the hand points at a done button it stays there, even if the player is busy elsewhere.
            var isHandAlreadyShown = card == _taskCardWithHint;
            if (!isHandAlreadyShown && !doneButtonHint.ShouldShowPointingHand)
                return null;
            if (!isHandAlreadyShown)
                EventBus<CustomerTaskEvents.ScrollToTaskStripEntry>.Raise(new(card.Node));
            _taskCardWithHint = card;
            return card.DoneButton.Node;
        }
        _taskCardWithHint = null;
        if (!isPlayerIdle || BoardController.Grid.IsFull() || BoardController.ScreenParts.SellButtonController!.IsUndoButtonShown())
            return null;
        var item = FindNewestBoxAndSkipOlderBoxHints() ?? FindSpawnerForHint();
        return item?.Node;
    }

    private ItemController? FindNewestBoxAndSkipOlderBoxHints()
    {
        for (var i = 0; i < StepsPointingAtBoxes.Length; i++)
        {
            var hintStep = FindStep(StepsPointingAtBoxes[i]) as BoxHintTutorialStep;
            var box = hintStep?.FindBoxForHint();
            if (hintStep == null || box == null)
                continue;
            if (hintStep.SavesCompletion)
                MarkStepsPointingAtOlderBoxesCompleted(StepsPointingAtBoxes.AsSpan()[(i + 1)..]);
            return box;
        }
        return null;
    }

    private void MarkStepsPointingAtOlderBoxesCompleted(ReadOnlySpan<TutorialStepId> hintsOfOlderBoxes)
    {
        foreach (var hint in hintsOfOlderBoxes)
        {
            // LaterBoxHint is never completed, because it is for all boxes that come later in the game.
            if (hint != LaterBoxHint)
                MarkStepsCompleted(hint);
        }
        MarkStepsCompleted(ChestEmptied, EnergyBoxHint);
    }

    /// <summary>Returns the spawner that gives the items which tasks still need, or null if the player can merge something.</summary>
    private ItemController? FindSpawnerForHint()
    {
        if (PlayerSave.User.Level > MaxPlayerLevelForSpawnerHint || !PlayerSave.IsTutorialStepCompleted(FinalIntroStep))
            return null;
        if (BoardController.IsAnyMergeHintAvailable())
            return null;

        foreach (var task in PlayerSave.BoardTask.ActiveTasks)
        {
            var missingItems = task.FindMissingItemSetsAndLevels(PlayerSave);
            foreach (var spawnerSetId in ItemSetIdsOfSpawnersWithHint)
            {
                var isNeeded = missingItems.Exists(missingItem => GetSpawnerSetId(missingItem[0]) == spawnerSetId);
                var spawner = isNeeded ? FindNonEmptySpawner(spawnerSetId) : null;
                if (spawner != null)
                    return spawner;
            }
        }
        return null;
    }

    // The set id of a spawner is a multiple of 10, and the ids of the sets that it gives follow directly after it.
    private static int GetSpawnerSetId(int spawnedSetId) => spawnedSetId / 10 * 10;

    private ItemController? FindNonEmptySpawner(int itemSetId) =>
        BoardController.Items.FirstOrDefault(item =>
            item.Entity.SetID == itemSetId
            && item.IsSpawner()
            && !item.Entity.IsInJellyOrBubbleOrBox()
            && item.Entity.SpawnerState != SpawnerState.NO_CAPACITY
        );
}
