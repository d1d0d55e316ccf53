namespace RibbonRoom;

/// <summary>Chooses the next step, and decides when the screen is ready for it.</summary>
public sealed class TutorialStepSelector(
    TutorialStepCollection steps,
    TutorialTopics topics,
    FeatureTutorialSequence featureTutorial,
    TutorialInputBlock inputBlock,
    Func<bool> isAnyStepActive
)
{
    private readonly BoardStepOrder _boardSteps = new(topics, steps.Find);
    private float _secondsBeforeNextStep;

    public RequestedTutorialSteps RequestedSteps { get; } = new(steps, topics);
    public IntroStepOrder IntroSteps { get; } = new(steps.Find);

    /// <summary>True from the end of a change between home screen and board until the next one starts.</summary>
    public bool IsScreenChangeCompleted { get; set; }

    public bool IsItemDragged { get; set; }

    /// <summary>True if a character's speech or a feature's tutorial is about to open.</summary>
    public bool IsCharacterSpeechOrFeatureTutorialDue =>
        RequestedSteps.IsCharacterSpeechNext || (CanOpenStep && featureTutorial.FindReadyStep() != null);

    private bool CanOpenStep =>
        _secondsBeforeNextStep <= 0 && IsScreenChangeCompleted && !CurrentGame.PendingLevelUpRewards.ArePending && !IsItemDragged;

    private static PlayerSave Player => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;

    public void UpdateTimers()
    {
        _secondsBeforeNextStep -= Time.DeltaSeconds;
        var isInputBlockOver = inputBlock.UpdateAndCheckIfTimeIsOver();
        if (isInputBlockOver && RequestedSteps.IsEmpty)
            RequestNextIntroStep();
    }

    /// <summary>Returns the step that can open now, and removes it from the requested steps. Returns null if no step is ready.</summary>
    public TutorialStepBase? TakeReadyStep()
    {
        featureTutorial.ClearIfFeatureHasEnded();
        if (!CanOpenStep)
            return null;
        var readyStep = featureTutorial.FindReadyStep() ?? TakeReadyRequestedStep();
        // Without this, a player who taps quickly would keep the board busy.
        if (readyStep == null && RequestedSteps.IsStepWaitingForIdleBoard)
            inputBlock.Extend(2 * Time.DeltaSeconds);
        return readyStep;
    }

    private TutorialStepBase? TakeReadyRequestedStep()
    {
        if (!RequestedSteps.CanAnyStepStart && ScreenIdleCheck.IsGameIdle && SkipDoneStepsAndFindDueBoardStep() is { } dueStep)
            RequestedSteps.Add(dueStep.Id);
        return RequestedSteps.TakeReadyStep();
    }

    /// <summary>
    /// True if a step of the board is about to open, except steps that wait until the player pauses. Also marks steps as completed that the
    /// player has already done without the tutorial.
    /// </summary>
    public bool IsBoardStepDue() => !isAnyStepActive() && SkipDoneStepsAndFindDueBoardStep() is { WaitsForIdlePlayer: false };

    /// <summary>
    /// Returns the most urgent step of the board that can open now. Marks steps as completed that the player has already done without the
    /// tutorial.
    /// </summary>
    public TutorialStepBase? SkipDoneStepsAndFindDueBoardStep()
    {
        if (!CurrentGame.IsBoardShown || Board.IsEventBoard)
            return null;
        if (CurrentGame.TaskStrip?.CustomerTaskController is not { Completion: null or { IsRunning: false } })
            return null;
        if (!Player.IsTutorialStepCompleted(IntroStepOrder.LastStep))
            return null;
        return (TutorialStepBase?)_boardSteps.SkipDoneStepsAndFindDueStep();
    }

    /// <param name="delaySeconds">The seconds in which the player can only watch.</param>
    public void RequestNextIntroStep(float delaySeconds = 0)
    {
        if (steps.IsEmpty || isAnyStepActive())
            return;
        if (IntroSteps.SkipToNextStep() is not TutorialStepBase { IsRequiredScreenShown: true } nextStep)
            return;
        RequestedSteps.AddAsNext(nextStep.Id);
        DelayNextStep(delaySeconds);
        inputBlock.Extend(_secondsBeforeNextStep);
    }

    /// <summary>
    /// Requests the intro step that sends the player back to the board, if it is next. Called when the popup that delayed the step has
    /// closed.
    /// </summary>
    public void RequestFinalIntroStepIfNext()
    {
        var nextIntroStep = IntroSteps.SkipToNextStep();
        if (nextIntroStep?.Id == IntroStepOrder.LastStep)
            RequestNextIntroStep();
    }

    /// <summary>Requests a character's speech.</summary>
    public void RequestSpeech(List<string>? textKeys, TutorialStepId stepId)
    {
        if (steps.Find(stepId) is not { } step)
            return;
        step.Config.TextBoxText = textKeys ?? [];
        RequestedSteps.AddAsNext(stepId);
    }

    public void DelayNextStep(float seconds) => _secondsBeforeNextStep = Math.Max(_secondsBeforeNextStep, seconds);

    public void ClearRequestedSteps()
    {
        RequestedSteps.Clear();
        inputBlock.End();
        _secondsBeforeNextStep = 0;
    }
}
