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
        if (isIdle && ++_framesSinceHintCheck < FramesBetweenHintChecks)
            return;

        var isPlaying =
            canShowHints
            && CurrentGame.IsBoardShown
            && GameComponent.SceneState == SceneController.State.GAMEPLAY_ACTIVE
            && PlayerActivity.IsIdleWithoutPopup
            && !IsFeatureIntroductionActive;
        if (isPlaying && FindHintTarget(isIdle) is { } target)
            Guide.ShowTap(target);
        else
            Guide.Hand.Hide();
        (_framesSinceHintCheck, _secondsSinceHintCheck) = (0, 0);
    }

    private Node? FindHintTarget(bool isIdle)
    {
        if (BoardController.GetBoardTaskController()?.UpdateDoneButtonHint(_secondsSinceHintCheck) is { TaskCard: { } card } hint)
        {
            // Once it has come, the hand stays however busy the player is elsewhere.
            if (!hint.IsDue && _cardWithHint != card)
                return null;
            if (_cardWithHint != card)
                EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(card.Node));
            _cardWithHint = card;
            return card.DoneButton.Node;
        }
        _cardWithHint = null;
        if (!isIdle || BoardController.IsFull() || BoardController.SellButtonController!.IsUndoOffered())
            return null;
        return (FindBoxForHint() ?? FindSpawnerForHint())?.Node;
    }

    private ItemController? FindBoxForHint()
    {
        for (var i = 0; i < BoxHintSteps.Length; i++)
        {
            if (FindStep(BoxHintSteps[i]) is not BoxHintStep hint || hint.FindBox() is not { } box)
                continue;
            if (!hint.IsSavedAsCompleted)
                return box;
            MarkStepsCompleted(BoxHintSteps.AsSpan()[(i + 1)..^1]);
            MarkStepsCompleted(ChestEmptied, EnergyBoxHint);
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

        HashSet<int> needed = [];
        foreach (var task in BoardEntity.BoardTask.ActiveTasks)
        {
            // A spawner's products have the two set numbers after its own.
            needed.UnionWith(task.FindMissingItems(BoardEntity).Select(missing => missing[0] / 10 * 10));
            foreach (var setID in SpawnerSetIdsWithHint.Where(needed.Contains))
                if (BoardController.Items.FirstOrDefault(item => item.Entity.SetID == setID && CanHelp(item)) is { } spawner)
                    return spawner;
        }
        return null;

        static bool CanHelp(ItemController item) =>
            item.IsSpawner() && !item.Entity.IsInactiveItem() && item.Entity.SpawnerState != SpawnerState.NO_CAPACITY;
    }
}
