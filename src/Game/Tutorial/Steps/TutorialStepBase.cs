namespace RibbonRoom;

/// <summary>One step of the tutorial. It finds its targets afresh whenever asked, so it can open at any time, also after a restart.</summary>
public abstract class TutorialStepBase
{
    public TutorialStepConfig Config { get; private set; } = null!;
    public TutorialIndex Index => Config.Index;

    /// <summary>What it speaks of; none if it needs no pause before it. The opening is one story.</summary>
    public TutorialIndex Topic => IsLinear ? TutorialIndex.None : Config.Topic;
    public bool IsActive => Tutorial.ActiveTutorialStep == this;
    public bool IsLinear => Index <= TutorialController.LastLinearStep;
    public virtual bool IsOnItsScreen => Config.IsMetaStep != CurrentGame.IsBoardShown;
    public bool EndsWithAnyTap => Config.DismissWithBackgroundClick || Config.TextBoxText.Count > 0;

    /// <summary>False where there is nothing else to do than what the step says.</summary>
    public virtual bool CanBeLeft => !IsLinear;

    /// <summary>Whether the game stands still for the step. Dropping into the bag, undoing and skipping need it to go on.</summary>
    public bool ChangesState { get; init; } = true;

    /// <summary>False for a step that may come again, or that counts only together with the one after it.</summary>
    public bool IsRecorded { get; init; } = true;

    /// <summary>Whoever does it before being taught has learned it, too.</summary>
    public bool IsLearnedAlone { get; init; }

    /// <summary>False where reports hear only of the beginning, as of a mere stage on the way to the step after it.</summary>
    public bool IsReported { get; init; } = true;

    /// <summary>The steps that continue this one; the first that is ready opens.</summary>
    public TutorialIndex[] Then { get; init; } = [];

    /// <summary>The steps that have nothing left to say once this one is learned.</summary>
    public TutorialIndex[] Covers { get; init; } = [];

    /// <summary>She has found it out alone. It is noted as learned, and not taught.</summary>
    public Func<bool>? IsKnown { get; init; }

    /// <summary>What else must hold, besides the target being there.</summary>
    public Func<bool>? When { get; init; }

    protected TutorialController Tutorial { get; private set; } = null!;
    protected TutorialGuide Guide => Tutorial.Guide;
    protected BoardEntity BoardEntity => Tutorial.BoardEntity;
    protected static BoardController Board => CurrentGame.ShownBoard!;

    /// <summary>The first item of that kind that is free to be used.</summary>
    public static ItemController? Find(ItemInfo kind) => FindAll(kind).FirstOrDefault();

    public static IEnumerable<ItemController> FindAll(ItemInfo kind) =>
        Board.Items.Where(item => Is(item.Data, kind) && !item.Entity.IsInactiveItem() && !item.ItemRuntimeData.MergeTargetLock);

    /// <summary>Whether a customer or a machine would miss it. No lesson takes such an item away.</summary>
    public static bool IsAwaited(ItemController item)
    {
        if (!item.ItemRuntimeData.IsTick)
            return false;
        var kind = item.ToItemInfo();
        var wishes =
            Board.BoardTask.ActiveTasks.SelectMany(task => task.GetTakenItems()).Count(wish => wish == kind)
            + Board.Items.Count(machine => machine.IsGoal(item.Entity));
        return Board.Items.Count(other => other.ToItemInfo() == kind && !other.Entity.IsInactiveItem()) <= wishes;
    }

    public void Initialize(TutorialController tutorial, TutorialStepConfig config) => (Tutorial, Config) = (tutorial, config);

    public void AddComplete() => BoardEntity.AddToCompletedTutorials(Index);

    public bool IsCompletedSaved() => BoardEntity.IsTutorialStepCompleted(Index);

    public bool IsNonCompletedAndPreconditionSatisfied() => !IsCompletedSaved() && BoardEntity.IsTutorialStepCompleted(Config.Precondition);

    /// <summary>Asked before the step opens and all the while it is open: a step that stays unready is given up.</summary>
    public bool IsReadyToOpen() => When?.Invoke() != false && HasTarget();

    /// <summary>While this is false the step waits, or steps aside if it is open.</summary>
    public virtual bool IsOnStage() => !PopupManager.IsAnyPopupActive();

    /// <summary>Takes what the step is about from whoever asks for it.</summary>
    public virtual void Take(object target) { }

    /// <summary>Once, as it opens.</summary>
    public virtual void StepStarted() { }

    /// <summary>Raises, limits and points. It runs again whenever the board has changed.</summary>
    public abstract void Arrange();

    /// <summary>Once, as it closes in whatever way.</summary>
    public virtual void StepFinished() { }

    /// <summary>Whether a merge that makes this item ends the step; without an item, whether its deed is already done.</summary>
    public virtual bool IsCompleted(BoardItemData? mergedItem = null) => false;

    public virtual bool IsCompletedBySpawn() => false;

    public virtual void OnLearned()
    {
        Tutorial.AddComplete(Covers);
        foreach (var next in Enumerable.Reverse(Then))
            Tutorial.HandOver(next);
        if (IsLinear)
            Tutorial.OpenTutorialStepIfAny();
    }

    /// <summary>The opening cannot be taken up again later, so it goes on without the step.</summary>
    public virtual void OnGivenUp()
    {
        if (!IsLinear)
            return;
        Tutorial.SkipLinearSteps(Config.IsMetaStep || Index > TutorialIndex.ThirdDelivery ? Index : TutorialIndex.ThirdDelivery);
        Tutorial.OpenTutorialStepIfAny();
    }

    protected static bool Is(BoardItemData? data, ItemInfo kind) => data?.SetID == kind.SetID && data.Level == kind.Level;

    protected abstract bool HasTarget();
}
