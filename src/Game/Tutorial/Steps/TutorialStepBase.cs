namespace RibbonRoom;

/// <summary>One step of the tutorial. It finds its targets afresh whenever asked, so it can open at any time, also after a restart.</summary>
public abstract class TutorialStepBase
{
    public TutorialStepConfig Config { get; private set; } = null!;
    public TutorialStepId Id => Config.Index;

    /// <summary>What it speaks of; none if it needs no pause before it. The opening is one story.</summary>
    public TutorialStepId Topic => IsIntroStep ? TutorialStepId.None : Config.Topic;
    public bool IsActive => Tutorial.ActiveStep == this;
    public bool IsIntroStep => Id <= TutorialController.LastIntroStep;
    public virtual bool IsScreenShown => Config.IsMetaStep != CurrentGame.IsBoardShown;
    public bool EndsWithAnyTap => Config.DismissWithBackgroundClick || Config.TextBoxText.Count > 0;

    /// <summary>False where there is nothing else to do than what the step says.</summary>
    public virtual bool CanBeDismissed => !IsIntroStep;

    /// <summary>Whether the game stands still for the step. Dropping into the bag, undoing and skipping need it to go on.</summary>
    public bool PausesGame { get; init; } = true;

    /// <summary>False for a step that may come again, or that counts only together with the one after it.</summary>
    public bool IsSavedAsCompleted { get; init; } = true;

    /// <summary>Whoever does it before being taught has learned it, too.</summary>
    public bool CompletesWithoutBeingShown { get; init; }

    /// <summary>False where reports hear only of the beginning, as of a mere stage on the way to the step after it.</summary>
    public bool IsCompletionReported { get; init; } = true;

    /// <summary>The steps that continue this one; the first that is ready opens.</summary>
    public TutorialStepId[] NextSteps { get; init; } = [];

    /// <summary>The steps that have nothing left to say once this one is learned.</summary>
    public TutorialStepId[] StepsCompletedWithThis { get; init; } = [];

    /// <summary>She has found it out alone. It is noted as learned, and not taught.</summary>
    public Func<bool>? IsAlreadyDone { get; init; }

    /// <summary>What else must hold, besides the target being there.</summary>
    public Func<bool>? OpenCondition { get; init; }

    protected TutorialController Tutorial { get; private set; } = null!;
    protected TutorialGuide Guide => Tutorial.Guide;
    protected BoardEntity BoardEntity => Tutorial.BoardEntity;
    protected static BoardController Board => CurrentGame.ShownBoard!;

    /// <summary>The first item of that kind that is free to be used.</summary>
    public static ItemController? FindUsableItem(ItemInfo kind) => FindUsableItems(kind).FirstOrDefault();

    public static IEnumerable<ItemController> FindUsableItems(ItemInfo kind) =>
        Board.Items.Where(item => IsItemOfKind(item.Data, kind) && !item.Entity.IsInactiveItem() && !item.ItemRuntimeData.MergeTargetLock);

    /// <summary>Whether a customer or a machine would miss it. No lesson takes such an item away.</summary>
    public static bool IsNeededByTaskOrMachine(ItemController item)
    {
        if (!item.ItemRuntimeData.HasCheckMark)
            return false;
        var kind = item.ToItemInfo();
        var countForTasks = Board.BoardTask.ActiveTasks.SelectMany(task => task.GetRequiredItems()).Count(required => required == kind);
        var countForMachines = Board.Items.Count(machine => machine.IsWantedItem(item.Entity));
        var countOnBoard = Board.Items.Count(other => other.ToItemInfo() == kind && !other.Entity.IsInactiveItem());
        return countOnBoard <= countForTasks + countForMachines;
    }

    public void Initialize(TutorialController tutorial, TutorialStepConfig config) => (Tutorial, Config) = (tutorial, config);

    public void MarkCompleted() => BoardEntity.CompleteTutorialStep(Id);

    public bool IsMarkedCompleted() => BoardEntity.IsTutorialStepCompleted(Id);

    public bool IsUnlockedAndNotCompleted() => !IsMarkedCompleted() && BoardEntity.IsTutorialStepCompleted(Config.Precondition);

    /// <summary>Asked before the step opens and all the while it is open: a step that stays unready is given up.</summary>
    public bool IsReadyToOpen() => OpenCondition?.Invoke() != false && HasTarget();

    /// <summary>While this is false the step waits, or steps aside if it is open.</summary>
    public virtual bool CanBeShownNow() => !PopupManager.IsAnyPopupActive();

    /// <summary>Takes what the step is about from whoever asks for it.</summary>
    public virtual void SetTarget(object target) { }

    /// <summary>Once, as it opens.</summary>
    public virtual void OnOpened() { }

    /// <summary>Raises, limits and points. It runs again whenever the board has changed.</summary>
    public abstract void ShowGuide();

    /// <summary>Once, as it closes in whatever way.</summary>
    public virtual void OnClosed() { }

    /// <summary>Whether a merge that makes this item ends the step; without an item, whether its deed is already done.</summary>
    public virtual bool IsCompletedByMerge(BoardItemData? mergedItem = null) => false;

    public virtual bool IsCompletedBySpawn() => false;

    public virtual void OnCompleted()
    {
        Tutorial.MarkStepsCompleted(StepsCompletedWithThis);
        foreach (var next in Enumerable.Reverse(NextSteps))
            Tutorial.RequestStepBeforeOthers(next);
        if (IsIntroStep)
            Tutorial.RequestNextIntroStep();
    }

    /// <summary>The opening cannot be taken up again later, so it goes on without the step.</summary>
    public virtual void OnCancelled()
    {
        if (!IsIntroStep)
            return;
        var isOnFirstBoard = !Config.IsMetaStep && Id <= TutorialStepId.ThirdDelivery;
        Tutorial.SkipIntroSteps(isOnFirstBoard ? TutorialStepId.ThirdDelivery : Id);
        Tutorial.RequestNextIntroStep();
    }

    protected static bool IsItemOfKind(BoardItemData? data, ItemInfo kind) => data?.SetID == kind.SetID && data.Level == kind.Level;

    protected abstract bool HasTarget();
}
