using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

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

    /// <summary>Asks for a step, with what it is about; the tutorial knows only the main board.</summary>
    public void BeginStep(TutorialIndex step, params List<object> objects) => Tell(new(step, objects, StartStep: true));

    /// <summary>Ends a step, or takes it further, if it is open.</summary>
    public void FinishStep(TutorialIndex step, params List<object> objects) => Tell(new(step, objects));

    private void Tell(MetaEvent.TutorialTrigger trigger)
    {
        if (!IsEventBoard)
            EventBus<MetaEvent.TutorialTrigger>.Raise(trigger);
    }

    public void TeachSportsBag(ItemController item)
    {
        if (!IsStepDone(SecondSpawner) && item.Entity is { SetID: ItemSetIDs.SportsBag, Level: 4 or 5 })
            BeginStep(SecondSpawner);
    }

    /// <summary>Who has used her sports bag need not be told to tap it.</summary>
    private void SkipKnownSportsBag(ItemEntity spawner)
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
            position.Cell.SetGapless(look);
    }

    private void TeachFirstJelly(ItemEntity spawner, BoardItemData spawned, bool scripted)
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
            BeginStep(FirstJelly);
        else
            CompleteStep(FirstJelly);
    }

    /// <summary>Who has made the next bag already need not be told to merge two totes.</summary>
    private void SkipKnownTotes(ItemController item)
    {
        if (
            OpensToteStep(item)
            && Items.Any(other => other.Entity is { SetID: ItemSetIDs.SportsBag, Level: > 3 } && !other.Entity.IsInactiveItem())
        )
            CompleteStep(MergeTotes);
    }

    private bool OpensToteStep(ItemController item) =>
        ActiveTutorialStepConfig == null
        && !IsStepDone(MergeTotes)
        && !IsEventBoard
        && User.Level == 2
        && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 3 };

    private bool OpensCollectableStep(ItemController item) =>
        !IsEventBoard && !IsStepDone(Collectable) && BoardData.IsCollectable(item.Entity.SetID) && !item.Entity.IsJelly;

    private bool OpensStoringStep() =>
        IsFull()
        && ActiveTutorialStepConfig == null
        && !IsStepDone(StoreItem)
        && BoardTask.GetTotalCompletedTaskCount() >= 16
        && !GetInventoryEntity().IsFull();

    private bool OpensSellingStep() =>
        IsFull()
        && ActiveTutorialStepConfig == null
        && !IsStepDone(RemoveItem)
        && IsStepDone(StoreItem)
        && IsStepDone(OpenBag)
        && BoardTask.GetTotalCompletedTaskCount() >= 25;

    /// <summary>A new bubble is shown off, which nobody should see before its lesson may open.</summary>
    public bool IsBubbleLessonDue => !IsEventBoard && !IsStepDone(Bubble) && !TutorialController.MustWait(Bubble);

    /// <summary>The lesson that a new item opens as it lands.</summary>
    private TutorialIndex FindSpawnStep(ItemController item, Arrival arrival)
    {
        if (IsEventBoard)
            return None;
        if (OpensCollectableStep(item))
            return Collectable;
        if (
            item.Entity is { SetID: ItemSetIDs.Sportswear, Level: >= 2 }
            && arrival != Arrival.CutOff
            && ActiveTutorialStepConfig == null
            && !item.ItemRuntimeData.DragLock
            && !IsStepDone(SecondSpawner)
            && !IsStepDone(GoalChain)
            && TutorialController.HasTarget(SecondSpawner)
            && IsBoardShown
        )
            return SecondSpawner;
        if (OpensStoringStep())
            return StoreItem;
        if (OpensSellingStep())
            return RemoveItem;
        return OpensToteStep(item) ? MergeTotes : None;
    }

    /// <summary>The lesson that an item opens as it lands from the bag, the bin or the won items.</summary>
    private TutorialIndex FindPanelStep(ItemController item)
    {
        if (IsEventBoard)
            return None;
        if (!IsStepDone(SelectChest) && item.Data is { SetID: ItemSetIDs.WelcomeChest, Level: 1 })
            return SelectChest;
        if (OpensCollectableStep(item))
            return Collectable;
        if (OpensSellingStep() && GameState != SceneController.State.GAMEPLAY_PAUSED)
            return RemoveItem;
        return OpensStoringStep() && TutorialController.HasTarget(StoreItem) ? StoreItem : None;
    }

    private void BeginArrivalStep(TutorialIndex step, ItemController item)
    {
        if (step == RemoveItem && IsTutorialActive())
            return;
        BeginStep(
            step,
            step switch
            {
                SecondSpawner => [item.Data],
                RemoveItem => [.. _positions],
                Collectable or SelectChest => [item],
                _ => [],
            }
        );
    }

    private void TeachOnArrival(BoardPosition position, ItemController item, Arrival arrival)
    {
        var merged = arrival == Arrival.Merged;
        if (merged && IsStepActive(MergeTotes) && !IsStepDone(MergeTotes) && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 4 })
            FinishStep(MergeTotes);
        if (item.Entity.IsBubbled)
        {
            AnnounceBubble(position, item);
            return;
        }

        var kind = (item.Entity.SetID, item.Entity.Level);
        if (merged && kind == (ItemSetIDs.SportsBag, 4) && !IsStepDone(SecondSpawner))
            BeginStep(SecondSpawner);
        else if (
            !IsStepDone(GoalChain)
            && (
                IsStepActive(SecondSpawner)
                || (merged && kind == (ItemSetIDs.Sportswear, 2) && !IsTutorialActive() && IsStepDone(SecondSpawner) && IsBoardShown)
            )
        )
            FinishStep(SecondSpawner, item);
        else if (kind == (ItemSetIDs.SewingBox, 4) && !IsStepDone(SewingThread))
            BeginStep(SewingThread);
        else if (!merged && (Awaits(SewingThread) || Awaits(SewingBead) || Awaits(SewingLastPiece) || IsStepActive(UseSewingMachine)))
            FinishStep(ActiveIndex, item.Data);
        else if (kind == (ItemSetIDs.SewingMachine, 1) && !IsStepDone(SewingMachineStartsOver))
            BeginStep(SewingMachineStartsOver);
        else if (!merged && (Awaits(GetToken) || Awaits(UseVendingMachine)))
            FinishStep(ActiveIndex, item.Data);
        else if (
            arrival != Arrival.Moved
            && !IsStepDone(MergeTokens)
            && Items.Count(other => other.Data is { SetID: ItemSetIDs.Tokens, Level: 1 }) > 1
        )
            BeginStep(MergeTokens);
        else if (merged && IsStepDone(BackToBoard) && !IsStepDone(FirstJelly))
            FinishStep(FirstJelly);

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
        BeginStep(Bubble, position);
    }
}
