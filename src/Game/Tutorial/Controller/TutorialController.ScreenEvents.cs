using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Handles the events of screens, tasks and makeovers that affect tutorial steps.
public sealed partial class TutorialController
    : IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>,
        IEventReceiver<BoardEvents.LevelUpPopupOpening>,
        IEventReceiver<PlayerDataEvents.RewardAnimationStartedOrEnded>,
        IEventReceiver<CustomerTaskEvents.CustomerTaskCompleted>,
        IEventReceiver<CustomerTaskEvents.NextTasksShown>,
        IEventReceiver<HomeScreenEvents.MakeoverZoomOutFinished>,
        IEventReceiver<HomeScreenEvents.UnlockCharacterClicked>,
        IEventReceiver<BoardEvents.CloudOpeningStarted>
{
    private const int FinalIntroTaskNumber = 3;
    private const float MaxInputBlockSecondsAfterTaskDelivery = 6;

    /// <summary>After a makeover, the player sees the result for a moment before a step dims the screen.</summary>
    private const float PauseAfterMakeoverSeconds = 1.6f;

    /// <summary>After a cloud has opened, the player sees the new cells for a moment.</summary>
    private const float PauseAfterBoardCloudOpenedSeconds = 1.1f;

    private bool _isScreenChangeCompleted,
        _isBoardCloudDisappearing;

    /// <summary>Stops the running feature tutorial, because its feature has ended.</summary>
    public void CancelFeatureTutorial()
    {
        var isSequenceStepOpen = FeatureTutorialSequence.IsNextStep(ActiveTutorialStepId);
        FeatureTutorialSequence.ClearSequence();
        if (isSequenceStepOpen)
            CancelActiveStep();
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

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e)
    {
        _isScreenChangeCompleted = false;
        // A change of the screen completes these steps.
        var isScreenChangeGoalOfStep = ActiveTutorialStepId is GoHome or BackToBoard or SecondMakeover or PlayLevelTwo;
        if (ActiveTutorialStepId == SecondMakeover)
            Steps.MarkCompleted(PlayLevelTwo);
        Presenter.Close(isCompleted: isScreenChangeGoalOfStep);
        ClearRequestedSteps();
        Topics.AllowDismissedTopics();
        Overlay.HideAll();
        if (BoardController.IsInitialized)
            TutorialRewardOrder.ShowRewardForNextStep();
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        _isScreenChangeCompleted = true;
        if (e.CameraOfNewScreen != e.CameraController.BoardCamera)
        {
            OnHomeScreenShown();
            return;
        }
        _isLevelUpPopupShown = false;
        OnBoardShown();
        if (_isBoardCloudDisappearing && (!RequestedSteps.IsEmpty || IsBoardStepDue()))
            DelayNextStepUntilBoardCloudIsGone();
        _isBoardCloudDisappearing = false;
    }

    private void DelayNextStepUntilBoardCloudIsGone()
    {
        _remainingInputBlockSeconds = PauseAfterBoardCloudOpenedSeconds;
        _secondsBeforeNextStep = PauseAfterBoardCloudOpenedSeconds;
    }

    public void OnEvent(BoardEvents.CloudOpeningStarted e) => _isBoardCloudDisappearing = true;

    public void OnEvent(BoardEvents.LevelUpPopupOpening e)
    {
        _isLevelUpPopupShown = true;
        CancelActiveStep();
        ClearRequestedSteps();
    }

    /// <summary>Allows tutorial steps to open again after the level-up popup.</summary>
    public void ResetLevelUpPopupState() => _isLevelUpPopupShown = false;

    public void OnEvent(PlayerDataEvents.RewardAnimationStartedOrEnded e)
    {
        _isLevelUpPopupShown &= e.IsPlaying;
        if (!e.IsPlaying)
            RequestFinalIntroStepIfNext();
    }

    public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e)
    {
        if (ActiveStep is not TaskDeliveryTutorialStep)
            return;
        CompleteActiveStep();
        BlockInput(MaxInputBlockSecondsAfterTaskDelivery);
    }

    public void OnEvent(CustomerTaskEvents.NextTasksShown e)
    {
        if (e.CompletedTask.TaskNo <= FinalIntroTaskNumber)
            RequestNextIntroStep(delaySeconds: 0.3f);
    }

    public void OnMakeoverListOpened()
    {
        if (Steps.IsEmpty)
            return;
        var nextIntroStep = SkipToNextIntroStep();
        if (nextIntroStep?.Id is not (MakeoverButton or FirstMakeover))
            return;
        OnStepActionDone(MakeoverButton);
        Steps.MarkCompleted(MakeoverButton);
        RequestNextIntroStep();
    }

    public void OnEvent(HomeScreenEvents.MakeoverZoomOutFinished e)
    {
        var meta = PlayerSave.Meta;
        if (e.HasCharacterBecomeHappy && meta.MetaLevel > 1)
            OpenCharacterSpeech(BoardController.BoardData.MakeoverData.FindCharacter(meta.MetaLevel)?.NewRoomTextKeys, CharacterLovesRoom);
        else
        {
            _secondsBeforeNextStep = PauseAfterMakeoverSeconds;
            RequestNextIntroStep();
        }
    }

    public void OnEvent(HomeScreenEvents.UnlockCharacterClicked e) => OpenCharacterSpeech(e.SpeechTextKeys, NewCharacterSpeaks);

    /// <summary>
    /// Requests the intro step that sends the player back to the board, if it is next. Called when the popup that delayed the step has
    /// closed.
    /// </summary>
    public void RequestFinalIntroStepIfNext()
    {
        var nextIntroStep = SkipToNextIntroStep();
        if (nextIntroStep?.Id == FinalIntroStep)
            RequestNextIntroStep();
    }

    private void OpenCharacterSpeech(List<string>? text, TutorialStepId stepId)
    {
        if (Steps.Find(stepId) is not { } step)
            return;
        step.Config.TextBoxText = text ?? [];
        RequestedSteps.AddAsNext(stepId);
    }
}
