namespace RibbonRoom;

// Chooses the next step and opens it when the screen is ready.
public sealed partial class TutorialController
{
    private float _remainingInputBlockSeconds,
        _secondsBeforeNextStep;

    /// <summary>True if taps are ignored for the moment, because a step is about to open.</summary>
    public bool IsInputBlocked => _remainingInputBlockSeconds > 0;

    /// <summary>True if a character's speech or a feature's tutorial is about to open.</summary>
    public bool IsCharacterSpeechOrFeatureTutorialDue =>
        RequestedSteps.IsCharacterSpeechNext || (CanOpenStep && FeatureTutorialSequence.FindReadyStep() != null);

    /// <summary>
    /// True if a step of the board is about to open. Also marks steps as completed that the player has already done without the tutorial.
    /// </summary>
    public bool IsBoardStepDue() => ActiveStep == null && SkipDoneStepsAndFindDueStep() != null;

    /// <summary>True if the step exists but cannot open yet. See <see cref="TutorialTopics.IsPostponed"/>.</summary>
    public bool IsStepPostponed(TutorialStepId stepId) => Steps.Find(stepId) is { } step && Topics.IsPostponed(step);

    private bool CanOpenStep =>
        _secondsBeforeNextStep <= 0 && _isScreenChangeCompleted && !CurrentGame.RewardFlights.AreLevelUpRewardsPending && !_isItemDragged;

    /// <summary>
    /// Ignores taps until a step opens, but at most for this time. When the time is over, the next intro step is requested.
    /// </summary>
    public void BlockInput(float seconds) => _remainingInputBlockSeconds = Math.Max(_remainingInputBlockSeconds, seconds);

    private void UpdateInputBlock()
    {
        _secondsBeforeNextStep -= Time.DeltaSeconds;
        if (!IsInputBlocked)
            return;
        _remainingInputBlockSeconds -= Time.DeltaSeconds;
        if (!IsInputBlocked && RequestedSteps.IsEmpty)
            RequestNextIntroStep();
    }

    private void ClearRequestedSteps()
    {
        RequestedSteps.Clear();
        _remainingInputBlockSeconds = 0;
        _secondsBeforeNextStep = 0;
    }

    private void OpenNextStepIfReady()
    {
        FeatureTutorialSequence.ClearIfFeatureHasEnded();
        if (!CanOpenStep)
            return;
        var readyStep = FeatureTutorialSequence.FindReadyStep() ?? TakeReadyRequestedStep();
        if (readyStep != null)
            OpenStep(readyStep);
        // Without this, a player who taps quickly would keep the board busy.
        else if (RequestedSteps.IsStepWaitingForIdleBoard)
            BlockInput(2 * Time.DeltaSeconds);
    }

    private TutorialStepBase? TakeReadyRequestedStep()
    {
        if (!RequestedSteps.CanAnyStepStart && ScreenIdleCheck.IsGameIdle && SkipDoneStepsAndFindDueStep() is { } dueStep)
            RequestedSteps.Add(dueStep.Id);
        return RequestedSteps.TakeReadyStep();
    }

    private void OpenStep(TutorialStepBase step)
    {
        _remainingInputBlockSeconds = 0;
        Presenter.Open(step);
    }

    /// <summary>
    /// Returns the most urgent step that can open now. Marks steps as completed that the player has already done without the tutorial.
    /// </summary>
    private TutorialStepBase? SkipDoneStepsAndFindDueStep()
    {
        if (!CurrentGame.IsBoardShown || Board.IsEventBoard)
            return null;
        if (Board.ScreenParts.GetCustomerTaskController() is not { Completion: null or { IsRunning: false } })
            return null;
        if (!Player.IsTutorialStepCompleted(IntroStepOrder.LastStep))
            return null;
        return (TutorialStepBase?)_boardSteps.SkipDoneStepsAndFindDueStep();
    }

    /// <summary>Sets the button that the step points at, and requests the step.</summary>
    public void RequestStepPointingAtButton(TutorialStepId stepId, Node button)
    {
        if (Steps.Find(stepId) is not ButtonSetByCallerTutorialStep step)
            return;
        step.SetTargetButtonOrItem(button);
        if (step.IsActive)
            Presenter.RequestUpdate();
        else
            RequestedSteps.AddAsNext(step.Id);
    }

    private void OpenCharacterSpeech(List<string>? text, TutorialStepId stepId)
    {
        if (Steps.Find(stepId) is not { } step)
            return;
        step.Config.TextBoxText = text ?? [];
        RequestedSteps.AddAsNext(stepId);
    }
}
