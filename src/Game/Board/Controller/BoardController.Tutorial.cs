using static RibbonRoom.Tutorial.TutorialIndex;

namespace RibbonRoom.Board;

// What the board tells the tutorial. The tables are ordered: the first rule that holds wins.
public partial class BoardController
{
    private bool _tutorialLook;

    /// <summary>Between the first two steps the tutorial keeps cells and items raised itself.</summary>
    public bool IsStepOneTransition => IsStepDone(FirstMerge) && !IsStepDone(SecondMerge);

    private bool IsBoardShown => CameraController?.IsGameplayCameraActive() == true;

    /// <summary>A step that is not scripted holds nothing back, so it counts as done.</summary>
    public bool IsStepDone(TutorialIndex step) => !TutorialController.HasStep(step) || BoardEntity.IsTutorialStepCompleted(step);

    /// <summary>Whether the open step is one of these.</summary>
    public bool IsStepActive(params ReadOnlySpan<TutorialIndex> steps) => steps.Contains(ActiveIndex);

    public void CompleteStep(TutorialIndex step) => BoardEntity.AddToCompletedTutorials(step);

    /// <summary>Opens or advances a step; the tutorial knows only the main board.</summary>
    public void TriggerStep(TutorialIndex step, bool start, params List<object> objects)
    {
        if (!IsEventBoard)
            EventBus<MetaEvent.TutorialTrigger>.Raise(new(step, objects, start));
    }

    public void CheckForTutorialStep62(ItemController item)
    {
        if (!IsStepDone(SecondSpawner) && item.Entity is { SetID: ItemSetIDs.SportsBag, Level: 4 or 5 })
            TriggerStep(SecondSpawner, start: true);
    }

    /// <summary>Who has used her sports bag need not be told to tap it.</summary>
    private void CheckForTutorialStep62(ItemEntity spawner)
    {
        if (spawner.SetID == ItemSetIDs.SportsBag && !IsStepActive(SecondSpawner) && !IsStepDone(SecondSpawner))
            CompleteStep(SecondSpawner);
    }

    private void ArrangeTutorialLook()
    {
        var look =
            IsStepActive(FirstMerge, SecondMerge, FirstCustomer, FirstSpawner, MergeLipstick, SpawnHairThings, MergeComb)
            || IsStepOneTransition;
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
                    : IsStepDone(BackToBoard) && !IsStepDone(FirstJelly) && spawned is { SetID: ItemSetIDs.MakeUp, Level: 1 }
            )
        )
            return;
        if (Items.Any(item => item.Entity is { IsJelly: true, SetID: ItemSetIDs.MakeUp, Level: 1 }))
            TriggerStep(FirstJelly, start: true);
        else
            CompleteStep(FirstJelly);
    }

    private bool WillStep115Open(ItemController item)
    {
        if (
            ActiveTutorialStepConfig != null
            || IsStepDone(MergeTotes)
            || IsEventBoard
            || User.Level != 2
            || item.Data is not { SetID: ItemSetIDs.SportsBag, Level: 3 }
        )
            return false;
        if (!Items.Any(other => other.Entity is { SetID: ItemSetIDs.SportsBag, Level: > 3 } && !other.Entity.IsInactiveItem()))
            return true;
        CompleteStep(MergeTotes);
        return false;
    }

    private bool OpensCollectableStep(ItemController item) =>
        !IsEventBoard && !IsStepDone(Collectable) && BoardData.IsCollectable(item.Entity.SetID) && !item.Entity.IsJelly;

    private bool OpensStoringStep(bool isBoardFull) =>
        isBoardFull
        && ActiveTutorialStepConfig == null
        && !IsStepDone(StoreItem)
        && BoardTask.GetTotalCompletedTaskCount() >= 16
        && !GetInventoryEntity().IsFull();

    private bool OpensSellingStep(bool isBoardFull) =>
        isBoardFull
        && ActiveTutorialStepConfig == null
        && !IsStepDone(RemoveItem)
        && IsStepDone(StoreItem)
        && IsStepDone(OpenBag)
        && BoardTask.GetTotalCompletedTaskCount() >= 25;

    /// <summary>A new bubble is shown off, which nobody should see before its lesson may open.</summary>
    public bool IsBubbleLessonDue => !IsEventBoard && !IsStepDone(Bubble) && !TutorialController.MustWait(Bubble);

    private TutorialIndex GetSpawnItemTutorialIndex(ItemController item, bool boosterSplit, bool isBoardFull, bool is115WillBeEnabled)
    {
        if (IsEventBoard)
            return None;
        if (OpensCollectableStep(item))
            return Collectable;
        if (
            item.Entity is { SetID: ItemSetIDs.Sportswear, Level: >= 2 }
            && !boosterSplit
            && ActiveTutorialStepConfig == null
            && !item.ItemRuntimeData.DragLock
            && !IsStepDone(SecondSpawner)
            && !IsStepDone(GoalChain)
            && TutorialController.HasTarget(SecondSpawner)
            && IsBoardShown
        )
            return SecondSpawner;
        if (OpensStoringStep(isBoardFull))
            return StoreItem;
        if (OpensSellingStep(isBoardFull))
            return RemoveItem;
        return is115WillBeEnabled ? MergeTotes : None;
    }

    private TutorialIndex GetPanelItemTutorialIndex(ItemController item, bool isBoardFull)
    {
        if (IsEventBoard)
            return None;
        if (!IsStepDone(SelectChest) && item.Data is { SetID: ItemSetIDs.WelcomeChest, Level: 1 })
            return SelectChest;
        if (OpensCollectableStep(item))
            return Collectable;
        if (OpensSellingStep(isBoardFull) && GameState != SceneController.State.GAMEPLAY_PAUSED)
            return RemoveItem;
        return OpensStoringStep(isBoardFull) && TutorialController.HasTarget(StoreItem) ? StoreItem : None;
    }

    private void TriggerArrivalStep(TutorialIndex step, ItemController item)
    {
        if (step == RemoveItem && IsTutorialActive())
            return;
        TriggerStep(
            step,
            start: true,
            step switch
            {
                SecondSpawner => [item.Data],
                RemoveItem => [.. _positions],
                Collectable or SelectChest => [item],
                _ => [],
            }
        );
    }

    private void ArrangeTutorialEventsOnSetItems(BoardPosition position, ItemController item, bool merged, bool move)
    {
        if (merged && IsStepActive(MergeTotes) && !IsStepDone(MergeTotes) && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 4 })
            TriggerStep(MergeTotes, start: false);
        if (item.Entity.IsBubbled)
        {
            AnnounceBubble(position, item);
            return;
        }

        var kind = (item.Entity.SetID, item.Entity.Level);
        if (merged && kind == (ItemSetIDs.SportsBag, 4) && !IsStepDone(SecondSpawner))
            TriggerStep(SecondSpawner, start: true);
        else if (
            !IsStepDone(GoalChain)
            && (
                IsStepActive(SecondSpawner)
                || (merged && kind == (ItemSetIDs.Sportswear, 2) && !IsTutorialActive() && IsStepDone(SecondSpawner) && IsBoardShown)
            )
        )
            TriggerStep(SecondSpawner, start: false, item);
        else if (kind == (ItemSetIDs.SewingBox, 4) && !IsStepDone(SewingThread))
            TriggerStep(SewingThread, start: true);
        else if (!merged && (Awaits(SewingThread) || Awaits(SewingBead) || Awaits(SewingLastPiece) || IsStepActive(UseSewingMachine)))
            TriggerStep(ActiveIndex, start: false, item.Data);
        else if (kind == (ItemSetIDs.SewingMachine, 1) && !IsStepDone(SewingMachineStartsOver))
            TriggerStep(SewingMachineStartsOver, start: true);
        else if (!merged && (Awaits(GetToken) || Awaits(UseVendingMachine)))
            TriggerStep(ActiveIndex, start: false, item.Data);
        else if (!move && !IsStepDone(MergeTokens) && Items.Count(other => other.Data is { SetID: ItemSetIDs.Tokens, Level: 1 }) > 1)
            TriggerStep(MergeTokens, start: false);
        else if (merged && IsStepDone(BackToBoard) && !IsStepDone(FirstJelly))
            TriggerStep(FirstJelly, start: false);

        // These steps end with the item that the step after them will use.
        bool Awaits(TutorialIndex step) => IsStepActive(step) && !IsStepDone(step + 1);
    }

    private void AnnounceBubble(BoardPosition position, ItemController item)
    {
        if (!IsBubbleLessonDue)
        {
            AnnounceStart(item, ItemController.PositionUpdateType.BUBBLE);
            AnnounceEnd(item, ItemController.PositionUpdateType.BUBBLE);
        }
        if (IsEventBoard || IsStepDone(Bubble))
            return;
        if (IsStepDone(PopBubble))
            CompleteStep(Bubble);
        TriggerStep(Bubble, start: true, position);
    }
}
