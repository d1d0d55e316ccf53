namespace VevazAzovaz.Board;

// What the board tells the tutorial. The tables are ordered: the first rule that holds wins.
public partial class BoardController
{
    private bool _tutorialLook;

    /// <summary>Between the first two steps the tutorial keeps cells and items raised itself.</summary>
    public bool IsStepOneTransition => IsStepDone(1) && !IsStepDone(2);

    private bool IsBoardShown => CameraController?.IsGameplayCameraActive() == true;

    /// <summary>A step that is not scripted holds nothing back, so it counts as done.</summary>
    public bool IsStepDone(int step) => !TutorialController.HasStep((TutorialIndex)step) || BoardEntity.IsTutorialStepCompleted(step);

    /// <summary>Whether the open step is one of these.</summary>
    public bool IsStepActive(params ReadOnlySpan<int> steps) => steps.Contains((int)ActiveIndex);

    public void CompleteStep(int step) => BoardEntity.AddToCompletedTutorials(step, true, false);

    /// <summary>Opens or advances a step; the tutorial knows only the main board.</summary>
    public void TriggerStep(int step, bool start, params List<object> objects)
    {
        if (!IsEventBoard)
            EventBus<MetaEvent.TutorialTrigger>.Raise(new((TutorialIndex)step, objects, start));
    }

    public void CheckForTutorialStep62(ItemController item)
    {
        if (!IsStepDone(62) && item.Entity is { SetID: 20, Level: 4 or 5 })
            TriggerStep(62, true);
    }

    private void ArrangeTutorialLook()
    {
        var look = IsStepActive(1, 2, 4, 7, 8, 11, 12) || IsStepOneTransition;
        if (look == _tutorialLook)
            return;
        _tutorialLook = look;
        foreach (var position in _positions)
            position.Cell.ArrangeBackground(look);
    }

    private void CheckForTutorialStep20(ItemEntity spawner, BoardItemData spawned, bool scripted)
    {
        if (
            !(
                scripted
                    ? spawner.TutorialState?.TutorialItemIndex == 9
                    : IsStepDone(19) && !IsStepDone(20) && spawned is { SetID: 11, Level: 1 }
            )
        )
            return;
        if (Items.Any(item => item.Entity is { IsJelly: true, SetID: 11, Level: 1 }))
            TriggerStep(20, true);
        else
            CompleteStep(20);
    }

    private bool WillStep115Open(ItemController item)
    {
        if (
            ActiveTutorialStepConfig != null
            || IsStepDone(115)
            || IsEventBoard
            || User.Level != 2
            || item.Data is not { SetID: 20, Level: 3 }
        )
            return false;
        if (!Items.Any(other => other.Entity is { SetID: 20, Level: > 3 } && !other.Entity.IsInactiveItem()))
            return true;
        CompleteStep(115);
        return false;
    }

    private bool OpensCollectableStep(ItemController item) =>
        !IsEventBoard && !IsStepDone(37) && BoardData.IsCollectable(item.Entity.SetID) && !item.Entity.IsJelly;

    private bool OpensStoringStep(bool isBoardFull) =>
        isBoardFull
        && ActiveTutorialStepConfig == null
        && !IsStepDone(41)
        && BoardTask.GetTotalCompletedTaskCount() >= 16
        && !GetInventoryEntity().IsFull();

    private bool OpensSellingStep(bool isBoardFull) =>
        isBoardFull
        && ActiveTutorialStepConfig == null
        && !IsStepDone(43)
        && IsStepDone(41)
        && IsStepDone(42)
        && BoardTask.GetTotalCompletedTaskCount() >= 25;

    /// <summary>A new bubble is shown off, which nobody should see before its lesson may open.</summary>
    public bool IsBubbleLessonDue => !IsEventBoard && !IsStepDone(45) && !TutorialController.MustWait(45);

    private int GetSpawnItemTutorialIndex(ItemController item, bool boosterSplit, bool isBoardFull, bool is115WillBeEnabled)
    {
        if (IsEventBoard)
            return 0;
        if (OpensCollectableStep(item))
            return 37;
        if (
            item.Entity is { SetID: 21, Level: >= 2 }
            && !boosterSplit
            && ActiveTutorialStepConfig == null
            && !item.ItemRuntimeData.DragLock
            && !IsStepDone(62)
            && !IsStepDone(63)
            && TutorialController.HasTarget(TutorialIndex.SecondSpawner)
            && IsBoardShown
        )
            return 62;
        if (OpensStoringStep(isBoardFull))
            return 41;
        if (OpensSellingStep(isBoardFull))
            return 43;
        return is115WillBeEnabled ? 115 : 0;
    }

    private int GetPanelItemTutorialIndex(ItemController item, bool isBoardFull)
    {
        if (IsEventBoard)
            return 0;
        if (!IsStepDone(79) && item.Data is { SetID: 112, Level: 1 })
            return 79;
        if (OpensCollectableStep(item))
            return 37;
        if (OpensSellingStep(isBoardFull) && GameState != SceneController.State.GAMEPLAY_PAUSED)
            return 43;
        return OpensStoringStep(isBoardFull) && TutorialController.HasTarget(TutorialIndex.StoreItem) ? 41 : 0;
    }

    private void TriggerArrivalStep(int step, ItemController item)
    {
        if (step == 43 && IsTutorialActive())
            return;
        TriggerStep(
            step,
            true,
            step switch
            {
                62 => [item.Data],
                43 => [.. _positions],
                37 or 79 => [item],
                _ => [],
            }
        );
    }

    private void ArrangeTutorialEventsOnSetItems(BoardPosition position, ItemController item, bool merged, bool move)
    {
        if (merged && IsStepActive(115) && !IsStepDone(115) && item.Data is { SetID: 20, Level: 4 })
            TriggerStep(115, false);
        if (item.Entity.IsBubbled)
        {
            AnnounceBubble(position, item);
            return;
        }

        var kind = (item.Entity.SetID, item.Entity.Level);
        if (merged && kind == (20, 4) && !IsStepDone(62))
            TriggerStep(62, true);
        else if (
            !IsStepDone(63) && (IsStepActive(62) || (merged && kind == (21, 2) && !IsTutorialActive() && IsStepDone(62) && IsBoardShown))
        )
            TriggerStep(62, false, item);
        else if (kind == (80, 4) && !IsStepDone(87))
            TriggerStep(87, true);
        else if (!merged && (Awaits(87) || Awaits(91) || Awaits(94) || IsStepActive(96)))
            TriggerStep((int)ActiveIndex, false, item.Data);
        else if (kind == (85, 1) && !IsStepDone(97))
            TriggerStep(97, true);
        else if (!merged && (Awaits(98) || Awaits(101)))
            TriggerStep((int)ActiveIndex, false, item.Data);
        else if (!move && !IsStepDone(103) && Items.Count(other => other.Data is { SetID: 91, Level: 1 }) > 1)
            TriggerStep(103, false);
        else if (merged && IsStepDone(19) && !IsStepDone(20))
            TriggerStep(20, false);

        // These steps end with the item that the step after them will use.
        bool Awaits(int step) => IsStepActive(step) && !IsStepDone(step + 1);
    }

    private void AnnounceBubble(BoardPosition position, ItemController item)
    {
        if (!IsBubbleLessonDue)
        {
            AnnounceStart(item, ItemController.PositionUpdateType.BUBBLE);
            AnnounceEnd(item, ItemController.PositionUpdateType.BUBBLE);
        }
        if (IsEventBoard || IsStepDone(45))
            return;
        if (IsStepDone(46))
            CompleteStep(45);
        TriggerStep(45, true, position);
    }
}
