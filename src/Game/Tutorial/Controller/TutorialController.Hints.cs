using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// Between the steps a hand shows a beginner a finished task, and an idle player a box to open or the spawner a task is waiting for.
public sealed partial class TutorialController
{
    private const int FramesBetweenLooks = 5,
        LastLevelOfSpawnerHint = 2;
    private const float IdleSeconds = 2;

    /// <summary>The newest box first. Pointing at one passes the hints of all that came before it.</summary>
    private static readonly TutorialIndex[] BoxHints =
    [
        SnackBoxHint,
        SewingBoxHint,
        CoffeeBoxHint,
        GardenBoxHint,
        BathroomBoxHint,
        LaterBoxHint,
    ];

    private static readonly int[] SpawnerSetsToHelpWith = [ItemSetIDs.SportsBag, ItemSetIDs.MakeUpBag];

    private int _frames;
    private BoardTaskItemController? _pointedAt;
    private float _elapsedTime;

    private void GiveHints(bool mayHint)
    {
        _elapsedTime += Time.Delta;
        var isIdle = MasterController.Instance.InputChecker.IsDeltaTimePassed(IdleSeconds);
        if (isIdle && ++_frames < FramesBetweenLooks)
            return;

        var isPlaying =
            mayHint
            && CurrentGame.IsBoardShown
            && BaseSubscriber.GameState == SceneController.State.GAMEPLAY_ACTIVE
            && PlayerActivity.IsFree
            && !IsAnyBoardFeatureTutorialActive;
        if (isPlaying && FindHint(isIdle) is { } target)
            Guide.StartHandTapAnimation(target);
        else
            Guide.Hand.Hide();
        (_frames, _elapsedTime) = (0, 0);
    }

    private Node? FindHint(bool isIdle)
    {
        if (BoardController.GetBoardTaskController()?.ProcessTaskHandTapTutorialHint(_elapsedTime) is { TaskItem: { } card } hint)
        {
            // Once it has come, the hand stays however busy the player is elsewhere.
            if (!hint.ShowHint && _pointedAt != card)
                return null;
            if (_pointedAt != card)
                EventBus<TaskEvent.FocusScrollableItem>.Raise(new(card.Node));
            _pointedAt = card;
            return card.DoneButton.Node;
        }
        _pointedAt = null;
        if (!isIdle || BoardController.IsFull() || BoardController.SellButtonController!.IsUndoUp())
            return null;
        return (ProcessDiscoveryBox() ?? FindSpawnerToHelp())?.Node;
    }

    private ItemController? ProcessDiscoveryBox()
    {
        for (var i = 0; i < BoxHints.Length; i++)
        {
            if (GetTutorialStep(BoxHints[i]) is not BoxHintStep hint || hint.FindBox() is not { } box)
                continue;
            if (!hint.IsRecorded)
                return box;
            AddComplete(BoxHints.AsSpan()[(i + 1)..^1]);
            AddComplete(ChestEmptied, EnergyBoxHint);
            return box;
        }
        return null;
    }

    /// <summary>The spawner of what the tasks are missing, when there is nothing to merge.</summary>
    private ItemController? FindSpawnerToHelp()
    {
        if (BoardEntity.User.Level > LastLevelOfSpawnerHint || !BoardEntity.IsTutorialStepCompleted(LastLinearStep))
            return null;
        if (BoardController.HasMergeHintItems())
            return null;

        HashSet<int> needed = [];
        foreach (var task in BoardEntity.BoardTask.ActiveTasks)
        {
            // A spawner's products have the two set numbers after its own.
            needed.UnionWith(task.FindMissingItemForReadyToDone(BoardEntity).Select(missing => missing[0] / 10 * 10));
            foreach (var setID in SpawnerSetsToHelpWith.Where(needed.Contains))
                if (BoardController.Items.FirstOrDefault(item => item.Entity.SetID == setID && CanHelp(item)) is { } spawner)
                    return spawner;
        }
        return null;

        static bool CanHelp(ItemController item) =>
            item.IsSpawner() && !item.Entity.IsInactiveItem() && item.Entity.SpawnerState != SpawnerState.NO_CAPACITY;
    }
}
