namespace RibbonRoom;

/// <summary>One step of the tutorial. It searches for its targets each time it opens.</summary>
public abstract partial class TutorialStepBase : ITutorialStep
{
    public TutorialStepConfig Config { get; private set; } = null!;
    public TutorialStepId Id => Config.Index;

    /// <summary>The topic of the step, or None if the step needs no pause before it.</summary>
    public TutorialStepId MainStepOfTutorialTopic => IsIntroStep ? TutorialStepId.None : Config.Topic;
    public bool IsActive => Tutorial.ActiveStep == this;
    public bool IsIntroStep => IntroStepOrder.Contains(Id);

    /// <summary>
    /// True if features use the step in their tutorials. It opens only while it is next in such a sequence, and the save contains only
    /// completed sequences.
    /// </summary>
    public bool IsFeatureStep { get; init; }
    public virtual bool IsRequiredScreenShown => Config.IsMetaStep != CurrentGame.IsBoardShown;
    public bool EndsWithAnyTap => Config.DismissWithBackgroundClick || Config.TextBoxText.Count > 0;

    /// <summary>True if the player can close the step without doing its action.</summary>
    public virtual bool CanBeDismissed => !IsIntroStep;

    /// <summary>
    /// True if the step only opens when the player pauses for a moment, because it is not urgent. Until then, no input is ignored.
    /// </summary>
    public virtual bool WaitsForIdlePlayer => false;

    /// <summary>
    /// True if the game pauses while the step is open. Storing items, undoing actions and skipping waiting times don't work in a paused
    /// game.
    /// </summary>
    public bool PausesGame { get; init; } = true;

    /// <summary>False for a step that can open again, or that is only completed together with the next step.</summary>
    public bool SavesCompletion
    {
        get => field && !IsFeatureStep;
        init;
    } = true;

    /// <summary>True if the step is also completed when the player does its action without having seen the step.</summary>
    public bool CanCompleteWithoutBeingShown { get; init; }

    /// <summary>False if reports contain only the start of the step, because it merely leads to the next one.</summary>
    public bool ReportsCompletion { get; init; } = true;

    /// <summary>The steps that can follow this one. The first of them that is ready opens next.</summary>
    public TutorialStepId[] NextSteps { get; init; } = [];

    /// <summary>Steps that are not needed any more once this step is completed.</summary>
    public TutorialStepId[] StepsToCompleteWithThis { get; init; } = [];

    /// <summary>True if the step asks the player to go to the other screen.</summary>
    public bool IsCompletedByScreenChange { get; init; }

    /// <summary>Steps that are not needed any more if the player changes the screen during this step.</summary>
    public TutorialStepId[] StepsToCompleteWithScreenChange { get; init; } = [];

    /// <summary>Returns true if the player has already done the step's action without the tutorial.</summary>
    public Func<bool>? IsActionAlreadyDone { get; init; }

    bool ITutorialStep.IsBoardActionAlreadyDone() => IsActionAlreadyDone?.Invoke() == true;

    /// <summary>An additional condition for opening the step.</summary>
    public Func<bool>? OpenCondition { get; init; }

    protected TutorialController Tutorial { get; private set; } = null!;
    protected TutorialOverlay Overlay => Tutorial.Overlay;
    protected TutorialHighlights Highlights => Tutorial.Highlights;
    protected TutorialInputRestrictions InputRestrictions => Tutorial.InputRestrictions;
    protected static PlayerSave PlayerSave => CurrentGame.Player!;
    protected static BoardController Board => CurrentGame.ShownBoard!;

    /// <summary>Returns the first item of this kind that the player can use.</summary>
    public static ItemController? FindUsableItem(ItemInfo kind) => FindUsableItems(kind).FirstOrDefault();

    public static IEnumerable<ItemController> FindUsableItems(ItemInfo kind) =>
        Board.Items.Where(item =>
            IsItemOfKind(item.Data, kind) && !item.Entity.IsInJellyOrBubbleOrBox() && !item.Locks.IsMergingOrFlyingToInventory
        );

    /// <summary>True if a task or machine needs this item. The tutorial never lets the player remove such an item.</summary>
    public static bool IsNeededByTaskOrMachine(ItemController item)
    {
        var kind = item.ToItemInfo();
        var countForTasks = Board
            .SavedBoard.Tasks.ActiveTasks.SelectMany(task => task.GetRequiredItems())
            .Count(required => required == kind);
        var countForMachines = Board.Items.Count(machine => machine.IsMachineThatWantsItem(item.Entity));
        var neededCount = countForTasks + countForMachines;
        if (neededCount == 0)
            return false;
        var countOnBoard = Board.Items.Count(other => other.ToItemInfo() == kind && !other.Entity.IsInJellyOrBubbleOrBox());
        return countOnBoard <= neededCount;
    }

    /// <summary>True if the player can merge the item and others like it to an item that a customer wants.</summary>
    public static bool CanBecomeTaskItem(ItemController item) =>
        Board
            .SavedBoard.Tasks.ActiveTasks.SelectMany(task => task.GetRequiredItems())
            .Any(required => required.SetID == item.Entity.SetID && required.Level > item.Entity.Level);

    public void Initialize(TutorialController tutorial, TutorialStepConfig config) => (Tutorial, Config) = (tutorial, config);

    public void MarkCompleted() => PlayerSave.CompleteTutorialStep(Id);

    public bool IsMarkedCompleted() => PlayerSave.IsTutorialStepCompleted(Id);

    public bool IsUnlockedAndNotCompleted() =>
        !IsMarkedCompleted() && (PlayerSave.IsTutorialStepCompleted(Config.Precondition) || IsPreconditionDisabledByPlayer);

    /// <summary>True if the step must not wait for another topic, because the player has closed that topic twice.</summary>
    private bool IsPreconditionDisabledByPlayer =>
        Tutorial.Steps.Find(Config.Precondition) is { } precondition
        && precondition.Config.Topic != Config.Topic
        && Tutorial.Topics.IsDisabledByPlayer(precondition);

    /// <summary>
    /// True if the step's condition is met and its target is on the screen. If this stays false while the step is open, the step is
    /// canceled.
    /// </summary>
    public bool IsConditionMetAndTargetOnScreen() =>
        (!IsFeatureStep || Tutorial.FeatureTutorialSequence.IsNextStep(Id)) && OpenCondition?.Invoke() != false && HasTargetOnScreen();

    /// <summary>True if nothing prevents the step from being shown now, such as an open popup.</summary>
    public virtual bool CanBeShownNow() => !PopupManager.IsAnyPopupActive();

    /// <summary>Receives the target from the code that requests the step.</summary>
    public virtual void SetTargetButtonOrItem(object target) { }

    public virtual void OnOpened() { }

    /// <summary>
    /// Highlights the step's nodes, restricts the input, and shows hand, arrow and text. Called again when the board has changed.
    /// </summary>
    public abstract void ShowInstructions();

    /// <summary>Called once when the step closes for any reason.</summary>
    public virtual void OnClosed() { }

    /// <summary>
    /// True if a merge that creates this item completes the step. Without an item: true if the step's action is already done.
    /// </summary>
    public virtual bool IsCompletedByMerge(BoardItemData? mergedItem = null) => false;

    /// <summary>True if the player has done the step's action although the step was not open, e.g. just before the game closed.</summary>
    public bool WasActionDoneBeforeOpening() => IsCompletedByMerge();

    public virtual bool IsCompletedBySpawn() => false;

    public virtual void OnCompleted()
    {
        Tutorial.Steps.MarkCompleted(StepsToCompleteWithThis);
        foreach (var next in Enumerable.Reverse(NextSteps))
            Tutorial.Selector.RequestedSteps.AddAsNext(next);
        if (IsIntroStep)
            Tutorial.Selector.RequestNextIntroStep();
    }

    /// <summary>A canceled intro step cannot open again, so the intro continues without it.</summary>
    public virtual void OnCanceled()
    {
        if (!IsIntroStep)
            return;
        var isOnFirstBoard = !Config.IsMetaStep && Id <= TutorialStepId.ThirdDelivery;
        Tutorial.Selector.IntroSteps.SkipStepsUntil(isOnFirstBoard ? TutorialStepId.ThirdDelivery : Id);
        Tutorial.Selector.RequestNextIntroStep();
    }

    /// <summary>Called when the player has done the step's action while the step was not open. The step is then already completed.</summary>
    public virtual void OnCompletedWithoutBeingShown() { }

    protected static bool IsItemOfKind(BoardItemData? data, ItemInfo kind) => data?.SetID == kind.SetID && data.Level == kind.Level;

    protected abstract bool HasTargetOnScreen();
}
