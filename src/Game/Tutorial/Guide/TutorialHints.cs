using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Shows hints between the steps, such as a hand that points at a completed task.</summary>
public sealed class TutorialHints(TutorialStepCollection steps, TutorialOverlay overlay)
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

    public DoneButtonHintHandler DoneButtonHintHandler { get; } = new();

    /// <summary>True while an animation announces something new on the board, such as a timed task. No hints are shown meanwhile.</summary>
    public bool AreBlocked { get; set; }

    private static BoardController Board => CurrentGame.ShownBoard!;
    private static PlayerSave PlayerSave => CurrentGame.Player!;

    /// <summary>Called in every frame without an active step.</summary>
    public void Update(bool canShowHints)
    {
        _secondsSinceHintCheck += Time.DeltaSeconds;
        var isIdle = GameRoot.Instance.PointerPressTracker.IsIdleForSeconds(IdleSecondsBeforeHint);
        _framesSinceHintCheck++;
        var isCheckDue = !isIdle || _framesSinceHintCheck >= FramesBetweenHintChecks;
        if (!isCheckDue)
            return;

        var target = canShowHints && IsBoardReadyForHint() ? ChooseHintTargetAndScrollToTask(isIdle) : null;
        if (target != null)
            overlay.ShowTapGesture(target);
        else
            overlay.Hand.Hide();
        _framesSinceHintCheck = 0;
        _secondsSinceHintCheck = 0;
    }

    private bool IsBoardReadyForHint() =>
        CurrentGame.IsBoardShown
        && GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && ScreenIdleCheck.IsScreenIdleWithoutPopup
        && !AreBlocked;

    private Node? ChooseHintTargetAndScrollToTask(bool isPlayerIdle)
    {
        var taskCards = CurrentGame.TaskStrip?.Row.TaskCards ?? [];
        var doneButtonHint = DoneButtonHintHandler.UpdateHint(taskCards, PlayerSave, _secondsSinceHintCheck);
        var card = doneButtonHint.TaskCard;
        if (card != null)
        {
            // Once the hand points at a done button it stays there, even if the player is busy elsewhere.
            var isHandAlreadyShown = card == _taskCardWithHint;
            if (!isHandAlreadyShown && !doneButtonHint.ShouldShowPointingHand)
                return null;
            if (!isHandAlreadyShown)
                CurrentGame.TaskStrip?.ScrollToEntry(card.Node);
            _taskCardWithHint = card;
            return card.DoneButton.Node;
        }
        _taskCardWithHint = null;
        if (!isPlayerIdle || Board.Grid.IsFull() || Board.LastSale.CanUndo)
            return null;
        var item = FindNewestBoxAndSkipOlderBoxHints() ?? FindSpawnerForHint();
        return item?.Node;
    }

    private ItemController? FindNewestBoxAndSkipOlderBoxHints()
    {
        for (var i = 0; i < StepsPointingAtBoxes.Length; i++)
        {
            var hintStep = steps.Find(StepsPointingAtBoxes[i]) as BoxHintTutorialStep;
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
                steps.MarkCompleted(hint);
        }
        steps.MarkCompleted(ChestEmptied, EnergyBoxHint);
    }

    /// <summary>Returns the spawner that gives the items which tasks still need, or null if the player can merge something.</summary>
    private ItemController? FindSpawnerForHint()
    {
        if (PlayerSave.User.Level > MaxPlayerLevelForSpawnerHint || !PlayerSave.IsTutorialStepCompleted(IntroStepOrder.LastStep))
            return null;
        if (Board.IsAnyMergeHintAvailable())
            return null;

        foreach (var task in PlayerSave.BoardTask.ActiveTasks)
        {
            var missingItems = task.FindMissingItems(PlayerSave);
            foreach (var spawnerSetId in ItemSetIdsOfSpawnersWithHint)
            {
                var isNeeded = missingItems.Exists(missingItem => GetSpawnerSetId(missingItem.SetID) == spawnerSetId);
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
        Board.Items.FirstOrDefault(item =>
            item.Entity.SetID == itemSetId
            && item.IsSpawner()
            && !item.Entity.IsInJellyOrBubbleOrBox()
            && item.Entity.SpawnerState != SpawnerState.NO_CAPACITY
        );
}
