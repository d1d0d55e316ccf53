/*
 * Turns screen changes, task deliveries, level-ups and makeovers into tutorial progress. Most
 * handlers here don't open a step themselves: they request one and set timers, and it opens once
 * the delay has run out and the screen change is complete. The start of a screen change ends the
 * active step and clears the requests. Its completion then picks the next step for the board or
 * the home screen.
 */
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
    /// <summary>
    /// Compared with &lt;=, so the intro steps that open on the board must have numbers up to this
    /// one.
    /// </summary>
    private const TutorialStepId FinalIntroStepOnBoard = GoHome;

    private const int FinalIntroTaskNumber = 3;
    private const float MaxInputBlockSecondsAfterTaskDelivery = 6;

    /// <summary>The delay before the first step opens and dims the screen.</summary>
    private const float SecondsBeforeFirstStepOpens = 0.9f;

    /// <summary>After a makeover, the player sees the result for a moment before a step dims the screen.</summary>
    private const float PauseAfterMakeoverSeconds = 1.6f;

    /// <summary>After a cloud has opened, the player sees the new cells for a moment.</summary>
    private const float PauseAfterBoardCloudOpenedSeconds = 1.1f;

    /// <summary>
    /// Starts as false, so no step can open before the first screen change has completed.
    /// </summary>
    private bool _isScreenChangeCompleted,
        _isBoardCloudDisappearing;

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e)
    {
        _isScreenChangeCompleted = false;
        // A change of the screen completes these steps.
        var isScreenChangeGoalOfStep = ActiveTutorialStepId is GoHome or BackToBoard or SecondMakeover or PlayLevelTwo;
        // Leaving during the second makeover also counts as doing PlayLevelTwo. This is read
        // before the presenter closes the active step.
        if (ActiveTutorialStepId == SecondMakeover)
            Steps.MarkCompleted(PlayLevelTwo);
        Presenter.Close(isCompleted: isScreenChangeGoalOfStep);
        ClearRequestedSteps();
        Topics.AllowDismissedTopics();
        Overlay.HideAll();
        if (Board.IsInitialized)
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
        OnBoardShown();
        // Runs after OnBoardShown, so the 1.1 seconds replace any shorter delay set there. The
        // flag is cleared only when the board is shown, so it survives a visit to the home screen.
        if (_isBoardCloudDisappearing && (!RequestedSteps.IsEmpty || IsBoardStepDue()))
            DelayNextStepUntilBoardCloudIsGone();
        _isBoardCloudDisappearing = false;
    }

    private void OnHomeScreenShown()
    {
        var nextIntroStep = IntroSteps.SkipToNextStep();
        // If the player closed the game while the makeover list was open, the list opens again.
        if (nextIntroStep?.Id == FirstMakeover)
            MakeoverTaskPopup.Open(isAutomatic: true);
        else
            RequestNextIntroStep();
    }

    private void OnBoardShown()
    {
        if (Steps.IsEmpty || ActiveStep != null)
            return;
        SavedTutorialRepair.SkipStepsOfOtherBalanceTestGroups();
        var nextIntroStep = IntroSteps.SkipToNextStep();
        if (nextIntroStep != null && nextIntroStep.Id <= FinalIntroStepOnBoard)
        {
            // The same delay also blocks taps: 0.9 seconds before the first merge, none before
            // later steps.
            RequestNextIntroStep(nextIntroStep.Id == FirstMerge ? SecondsBeforeFirstStepOpens : 0);
            return;
        }
        // Reached if the intro is over or its next step comes after GoHome. Must precede the
        // search for a due step, which finds nothing until the intro's last step is completed.
        IntroSteps.SkipStepsUntil(IntroStepOrder.LastStep);
        SavedTutorialRepair.SkipFirstCloudsAtPlayerLevelTwo();
        SavedTutorialRepair.RestartUnfinishedChestTutorial();
        // Only checks for a step. It is requested later, when the game is idle.
        var willBoardStepOpen = SkipDoneStepsAndFindDueStep() != null;
        if (!willBoardStepOpen)
            AutoSpawnerStep?.TryOpenPopupForAnyItem();
    }

    private void DelayNextStepUntilBoardCloudIsGone()
    {
        _remainingInputBlockSeconds = PauseAfterBoardCloudOpenedSeconds;
        _secondsBeforeNextStep = PauseAfterBoardCloudOpenedSeconds;
    }

    public void OnEvent(BoardEvents.CloudOpeningStarted e) => _isBoardCloudDisappearing = true;

    public void OnEvent(BoardEvents.LevelUpPopupOpening e)
    {
        CancelActiveStep();
        ClearRequestedSteps();
    }

    public void OnEvent(PlayerDataEvents.RewardAnimationStartedOrEnded e)
    {
        if (!e.IsPlaying)
            RequestFinalIntroStepIfNext();
    }

    public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e)
    {
        if (Player.User.Level <= 1)
            Hints.DoneButtonHintHandler.ResetHint();
        if (ActiveStep is not TaskDeliveryTutorialStep)
            return;
        CompleteActiveStep();
        // The next tasks normally request the next intro step earlier. If they don't, it is
        // requested when these 6 seconds run out and no other step is waiting.
        BlockInput(MaxInputBlockSecondsAfterTaskDelivery);
    }

    public void OnEvent(CustomerTaskEvents.NextTasksShown e)
    {
        // Tasks 1 to 3 continue the intro, while task 4 and later ones request nothing here.
        if (e.CompletedTask.TaskNo <= FinalIntroTaskNumber)
            RequestNextIntroStep(delaySeconds: 0.3f);
    }

    public void OnEvent(HomeScreenEvents.MakeoverZoomOutFinished e)
    {
        var meta = Player.Meta;
        if (e.HasCharacterBecomeHappy && meta.MetaLevel > 1)
            OpenCharacterSpeech(Board.BoardData.MakeoverData.FindCharacter(meta.MetaLevel)?.NewRoomTextKeys, CharacterLovesRoom);
        else
        {
            // Set before the request, which keeps the longer delay and blocks taps for just as
            // long: max(1.6, 0) = 1.6 seconds.
            _secondsBeforeNextStep = PauseAfterMakeoverSeconds;
            RequestNextIntroStep();
        }
    }

    public void OnEvent(HomeScreenEvents.UnlockCharacterClicked e) => OpenCharacterSpeech(e.SpeechTextKeys, NewCharacterSpeaks);
}
