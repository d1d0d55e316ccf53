namespace RibbonRoom;

/// <summary>
/// Presents one step at a time: opens it, keeps its instructions up to date, hides them while a popup is open that is not part of the step,
/// and closes it.
/// </summary>
public sealed class TutorialStepPresenter(
    TutorialTopics topics,
    FeatureTutorialSequence featureTutorial,
    TutorialOverlay overlay,
    TutorialHighlights highlights,
    TutorialInputRestrictions inputRestrictions
)
{
    private const float StuckStepTimeoutSeconds = 2,
        CheckIntervalSeconds = 0.25f;

    private bool _needsUpdate;
    private float _secondsWithoutReachableTarget,
        _secondsSinceCheck;
    private float? _secondsSinceButtonPress;

    public TutorialStepBase? ActiveStep { get; private set; }

    /// <summary>The settings of the step that was closed last.</summary>
    public TutorialStepConfig? LastStepConfig { get; private set; }

    /// <summary>True while the instructions are hidden, because a popup is open that is not part of the step.</summary>
    public bool IsPaused { get; private set; }
    public float SecondsSinceOpened { get; private set; }

    /// <summary>True if the player cannot reach the item or button that the step points at.</summary>
    public bool IsTargetUnreachable => _secondsWithoutReachableTarget > StuckStepTimeoutSeconds;

    /// <summary>True if no event has completed the step after the player pressed its button.</summary>
    public bool HasButtonPressBeenIgnored => _secondsSinceButtonPress > StuckStepTimeoutSeconds;

    public void Open(TutorialStepBase step)
    {
        ActiveStep = step;
        IsPaused = false;
        SecondsSinceOpened = 0;
        _needsUpdate = true;
        _secondsWithoutReachableTarget = 0;
        _secondsSinceButtonPress = null;
        LogManager.Log($"Tutorial Step is opened:Tutorial_{step.Id:D}");
        topics.SaveLastShown(GetMainStepOfTutorialTopic(step));
        NotifyOfStepOpenedOrClosed(step, isActive: true, changesBoardSceneState: step.PausesGame, sendReport: true);
        step.OnOpened();
    }

    /// <param name="isCompleted">False if the step can open again.</param>
    public void Close(bool isCompleted)
    {
        var step = ActiveStep;
        if (step == null)
            return;
        ActiveStep = null;
        LastStepConfig = step.Config;
        HideInstructions();
        topics.SaveLastShown(GetMainStepOfTutorialTopic(step));
        step.OnClosed();
        if (isCompleted && step.SavesCompletion)
            step.MarkCompleted();
        // The steps of a feature's tutorial are reported as completed even if they were canceled.
        var isReportedEvenIfCanceled = step.IsFeatureStep;
        NotifyOfStepOpenedOrClosed(
            step,
            isActive: false,
            changesBoardSceneState: Tutorials.IsGamePaused,
            sendReport: (isCompleted || isReportedEvenIfCanceled) && step.ReportsCompletion
        );
    }

    /// <summary>Shows the instructions again as soon as the player is not dragging an item.</summary>
    public void RequestUpdate() => _needsUpdate = true;

    public void OnButtonPressed() => _secondsSinceButtonPress ??= 0;

    public void Update(bool isItemDragged, bool isInputBlocked)
    {
        var step = ActiveStep!;
        SecondsSinceOpened += Time.DeltaSeconds;
        SetPaused(step, !step.CanBeShownNow());
        var canShowInstructions = _needsUpdate && !IsPaused && !isItemDragged;
        if (canShowInstructions && (step.IsIntroStep || step.IsConditionMetAndTargetOnScreen()))
        {
            _needsUpdate = false;
            ShowInstructions(step);
        }
        // The step cannot time out while the player cannot reach its target, for example because a tester's panel takes all pointer input.
        if (Pointer.IsBlocked || Pointer.OnlyNodeReceivingInput != null || Pointer.IsDown || isInputBlocked)
            return;
        _secondsSinceCheck += Time.DeltaSeconds;
        if (_secondsSinceCheck < CheckIntervalSeconds)
            return;
        _secondsSinceCheck = 0;
        CountSecondsWithoutReachableTarget(step);
        var wasButtonOfStepPressed = _secondsSinceButtonPress != null;
        if (wasButtonOfStepPressed)
            _secondsSinceButtonPress += CheckIntervalSeconds;
    }

    private void SetPaused(TutorialStepBase step, bool paused)
    {
        if (paused == IsPaused)
            return;
        IsPaused = paused;
        _needsUpdate = true;
        if (paused)
            HideInstructions();
        else if (step.PausesGame)
            EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(new(IsTutorialActive: true, step.Config));
    }

    private void ShowInstructions(TutorialStepBase step)
    {
        highlights.RemoveAll();
        overlay.ShowDimBackground(step.Config);
        step.ShowInstructions();
    }

    private void HideInstructions()
    {
        overlay.HideAll();
        highlights.RemoveAll();
        inputRestrictions.EnableItemsAndButtons();
    }

    private void CountSecondsWithoutReachableTarget(TutorialStepBase step)
    {
        var isReady = step.IsConditionMetAndTargetOnScreen();
        var canContinueWithoutTarget = IsPaused || step.EndsWithAnyTap;
        if (isReady && (canContinueWithoutTarget || IsTargetReachable()))
        {
            _secondsWithoutReachableTarget = 0;
            return;
        }
        _secondsWithoutReachableTarget += CheckIntervalSeconds;
        var mayTargetHaveBeenReplaced = isReady && !ScreenIdleCheck.IsBoardBusy;
        if (mayTargetHaveBeenReplaced)
            RequestUpdate();
    }

    private bool IsTargetReachable()
    {
        var target = overlay.HandOrArrowTarget;
        if (target == null || !target.IsActiveInTree)
            return false;
        var nodeAtTarget = Pointer.HitTest(Camera.WorldToScreen(target.WorldRect.Center));
        return nodeAtTarget?.IsSelfOrDescendantOf(target) == true;
    }

    private TutorialStepId GetMainStepOfTutorialTopic(TutorialStepBase step) =>
        featureTutorial.IsNextStep(step.Id) ? featureTutorial.MainStepOfTutorialTopic : step.MainStepOfTutorialTopic;

    private void NotifyOfStepOpenedOrClosed(TutorialStepBase step, bool isActive, bool changesBoardSceneState, bool sendReport)
    {
        EventRaiser.RequestPlayerDataSave();
        EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(
            new(isActive, step.Config, LeavesBoardSceneStateUnchanged: !changesBoardSceneState)
        );
        if (sendReport)
            EventBus<AnalyticsEvents.TutorialStartedOrFinished>.Raise(
                new(isActive, step.Config.GetStepNameForAnalytics(), CurrentGame.Player!, GetFeatureNameForReport(step))
            );
        CurrentGame.TaskStrip?.SetScrollable(!isActive);
    }

    /// <summary>Returns the event's name for steps that all events share, otherwise an empty text.</summary>
    private string GetFeatureNameForReport(TutorialStepBase step) =>
        step.IsFeatureStep && featureTutorial.Feature is IFeatureWithReportedProgress handler ? handler.GetFeatureNameForAnalytics() : "";
}
