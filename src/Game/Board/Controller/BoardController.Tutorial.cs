using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// What the board tells the tutorial.
public partial class BoardController
{
    private bool _tutorialLook;

    /// <summary>Between the first two steps the tutorial keeps cells and items raised itself.</summary>
    public bool IsStepOneTransition => IsStepDone(FirstMerge) && !IsStepDone(SecondMerge);

    /// <summary>A step that is not scripted holds nothing back, so it counts as done.</summary>
    public bool IsStepDone(TutorialIndex step) => !TutorialController.HasStep(step) || BoardEntity.IsTutorialStepCompleted(step);

    /// <summary>Whether the open step is one of these.</summary>
    public bool IsStepActive(params ReadOnlySpan<TutorialIndex> steps) => steps.Contains(ActiveIndex);

    public void CompleteStep(TutorialIndex step) => BoardEntity.AddToCompletedTutorials(step);

    /// <summary>The player has done what the step is about. The tutorial knows only the main board.</summary>
    public void FinishStep(TutorialIndex step)
    {
        if (!IsEventBoard)
            TutorialController.Finish(step);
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

    /// <summary>A new bubble is shown off, which nobody should see before its lesson may open.</summary>
    public bool IsBubbleLessonDue => !IsEventBoard && !IsStepDone(Bubble) && !TutorialController.MustWait(Bubble);

    /// <summary>The open lesson may have waited for this.</summary>
    private void TellLesson(ItemController item, ItemOrigin arrival)
    {
        var merged = arrival == ItemOrigin.Merged;
        if (merged && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 4 })
            FinishStep(MergeTotes);
        if (item.Entity.IsBubbled)
            AnnounceBubble(item);
        else if (merged)
            FinishStep(FirstJelly);
        else if (
            IsStepActive(SecondSpawner, UseSewingMachine)
            || Awaits(SewingThread)
            || Awaits(SewingBead)
            || Awaits(SewingLastPiece)
            || Awaits(GetToken)
            || Awaits(UseVendingMachine)
        )
            FinishStep(ActiveIndex);

        // These steps end with the item that the step after them will use.
        bool Awaits(TutorialIndex step) => IsStepActive(step) && !IsStepDone(step + 1);
    }

    private void AnnounceBubble(ItemController item)
    {
        if (!IsBubbleLessonDue)
        {
            AnnounceStart(item, ItemController.PositionUpdateType.BUBBLE);
            AnnounceEnd(item, ItemController.PositionUpdateType.BUBBLE);
        }
        if (!IsEventBoard && !IsStepDone(Bubble) && IsStepDone(PopBubble))
            CompleteStep(Bubble);
    }
}
