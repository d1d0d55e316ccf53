using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Between the steps a hand shows a beginner a finished task, and an idle player a box to open or the spawner a task is waiting for.
public sealed partial class TutorialController
{
    private const int FramesBetweenHintChecks = 5,
        LastPlayerLevelWithSpawnerHint = 2;
    private const float SecondsBeforeIdleHint = 2;

    /// <summary>The newest box first. Pointing at one passes the hints of all that came before it.</summary>
    private static readonly TutorialStepId[] BoxHintSteps =
    [
        SnackBoxHint,
        SewingBoxHint,
        CoffeeBoxHint,
        GardenBoxHint,
        BathroomBoxHint,
        LaterBoxHint,
    ];

    private static readonly int[] SpawnerSetIdsWithHint = [ItemSetIDs.SportsBag, ItemSetIDs.MakeUpBag];

    private int _framesSinceHintCheck;
    private TaskCardController? _cardWithHint;
    private float _secondsSinceHintCheck;

    private void UpdateHints(bool canShowHints)
    {
        _secondsSinceHintCheck += Time.DeltaSeconds;
        var isIdle = MasterController.Instance.IdleDetector.IsIdleForSeconds(SecondsBeforeIdleHint);
        if (isIdle)
        {
            _framesSinceHintCheck++;
            if (_framesSinceHintCheck < FramesBetweenHintChecks)
                return;
        }

        var isPlaying =
            canShowHints
            && CurrentGame.IsBoardShown
            && GameComponent.SceneState == SceneController.State.GAMEPLAY_ACTIVE
            && PlayerActivity.IsIdleWithoutPopup
            && !IsFeatureIntroductionActive;
        var target = isPlaying ? UpdateHintTarget(isIdle) : null;
        if (target != null)
            Guide.ShowTap(target);
        else
            Guide.Hand.Hide();
        _framesSinceHintCheck = 0;
        _secondsSinceHintCheck = 0;
    }

    private Node? UpdateHintTarget(bool isIdle)
    {
        var doneButtonHint = BoardController.GetBoardTaskController()?.UpdateDoneButtonHint(_secondsSinceHintCheck) ?? default;
        var card = doneButtonHint.TaskCard;
        if (card != null)
        {
            // Once it has come, the hand stays however busy the player is elsewhere.
            if (card == _cardWithHint)
                return card.DoneButton.Node;
            if (!doneButtonHint.IsDue)
                return null;
            EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(card.Node));
            _cardWithHint = card;
            return card.DoneButton.Node;
        }
        _cardWithHint = null;
        if (!isIdle || BoardController.IsFull() || BoardController.SellButtonController!.IsUndoOffered())
            return null;
        var item = FindBoxAndSkipOlderHints() ?? FindSpawnerForHint();
        return item?.Node;
    }

    private ItemController? FindBoxAndSkipOlderHints()
    {
        for (var i = 0; i < BoxHintSteps.Length; i++)
        {
            var hintStep = FindStep(BoxHintSteps[i]) as BoxHintStep;
            var box = hintStep?.FindBox();
            if (hintStep == null || box == null)
                continue;
            if (hintStep.IsSavedAsCompleted)
            {
                // The last step is for all later boxes, and never completed.
                MarkStepsCompleted(BoxHintSteps.AsSpan()[(i + 1)..^1]);
                MarkStepsCompleted(ChestEmptied, EnergyBoxHint);
            }
            return box;
        }
        return null;
    }

    /// <summary>The spawner of what the tasks are missing, when there is nothing to merge.</summary>
    private ItemController? FindSpawnerForHint()
    {
        if (BoardEntity.User.Level > LastPlayerLevelWithSpawnerHint || !BoardEntity.IsTutorialStepCompleted(LastIntroStep))
            return null;
        if (BoardController.HasMergeHints())
            return null;

        HashSet<int> neededSpawnerSetIds = [];
        foreach (var task in BoardEntity.BoardTask.ActiveTasks)
        {
            foreach (var missingItem in task.FindMissingItems(BoardEntity))
            {
                var missingSetId = missingItem[0];
                // A spawner's products have the two set numbers after its own.
                neededSpawnerSetIds.Add(missingSetId / 10 * 10);
            }
            foreach (var spawnerSetId in SpawnerSetIdsWithHint)
            {
                var spawner = neededSpawnerSetIds.Contains(spawnerSetId) ? FindReadySpawner(spawnerSetId) : null;
                if (spawner != null)
                    return spawner;
            }
        }
        return null;
    }

    private ItemController? FindReadySpawner(int setID) =>
        BoardController.Items.FirstOrDefault(item =>
            item.Entity.SetID == setID
            && item.IsSpawner()
            && !item.Entity.IsInactiveItem()
            && item.Entity.SpawnerState != SpawnerState.NO_CAPACITY
        );
}
