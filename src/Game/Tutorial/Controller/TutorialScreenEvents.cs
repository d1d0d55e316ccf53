/*
 * Turns game events into requests to the selector, and closes the open step when the screen
 * changes or a level-up popup opens. A screen change arrives in two halves: its start completes or
 * cancels the step and drops waiting requests, and its completion chooses what may follow on the
 * home screen or the board. Requested steps are not opened here; TutorialController takes them
 * from the selector in its LateUpdate. It also holds back hints while IsScreenChangeCompleted is
 * false.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Handles the events of screens, tasks and makeovers after which other steps can open.</summary>
public sealed class TutorialScreenEvents(
    TutorialStepCollection steps,
    TutorialTopics topics,
    TutorialStepSelector selector,
    TutorialStepRunner runner,
    TutorialStepPresenter presenter,
    TutorialInputBlock inputBlock,
    TutorialOverlay overlay
)
    : IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>,
        IEventReceiver<BoardEvents.LevelUpPopupOpening>,
        IEventReceiver<PlayerDataEvents.RewardAnimationStartedOrEnded>,
        IEventReceiver<CustomerTaskEvents.NextTasksShown>,
        IEventReceiver<HomeScreenEvents.MakeoverZoomOutFinished>,
        IEventReceiver<HomeScreenEvents.UnlockCharacterClicked>,
        IEventReceiver<BoardEvents.CloudClicked>
{
    private const TutorialStepId FinalIntroStepOnBoard = GoHome;

    private const int FinalIntroTaskNumber = 3;

    /// <summary>The delay before the first step opens and dims the screen.</summary>
    private const float SecondsBeforeFirstStepOpens = 0.9f;

    /// <summary>After a makeover, the player sees the result for a moment before a step dims the screen.</summary>
    private const float PauseAfterMakeoverSeconds = 1.6f;

    /// <summary>After a cloud has opened, the player sees the new cells for a moment.</summary>
    private const float PauseAfterBoardCloudOpenedSeconds = 1.1f;

    /// <summary>
    /// Stays set through a change to the home screen, and is cleared only once the board is shown.
    /// </summary>
    private bool _isBoardCloudDisappearing;

    private static PlayerSave Player => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e)
    {
        selector.IsScreenChangeCompleted = false;
        // A step whose action is the screen change itself counts as done, together with the steps
        // it names. Any other open step is closed uncompleted, so that it can open again.
        if (presenter.ActiveStep is { IsCompletedByScreenChange: true } step)
        {
            steps.MarkCompleted(step.StepsToCompleteWithScreenChange);
            runner.CompleteActiveStep();
        }
        else
            runner.CancelActiveStep();
        selector.ClearRequestedSteps();
        topics.AllowDismissedTopics();
        // Closing a step hides the overlay only if one was open, so this also clears what was
        // shown without a step.
        overlay.HideAll();
        if (Board.IsInitialized)
            TutorialRewardOrder.ShowRewardForNextStep();
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        selector.IsScreenChangeCompleted = true;
        if (e.CameraOfNewScreen != e.CameraController.BoardCamera)
        {
            OnHomeScreenShown();
            return;
        }
        OnBoardShown();
        // Checked after OnBoardShown, which may have requested a step. If none is due, blocking
        // taps for 1.1 seconds would hold up the player for nothing.
        if (_isBoardCloudDisappearing && (selector.RequestedSteps.ContainsUrgentStep || selector.IsBoardStepDue()))
        {
            selector.DelayNextStep(PauseAfterBoardCloudOpenedSeconds);
            inputBlock.Extend(PauseAfterBoardCloudOpenedSeconds);
        }
        _isBoardCloudDisappearing = false;
    }

    private void OnHomeScreenShown()
    {
        var nextIntroStep = selector.IntroSteps.SkipToNextStep();
        // If the player closed the game while the makeover list was open, the list opens again.
        if (nextIntroStep?.Id == FirstMakeover)
            MakeoverTaskPopup.Open(isAutomatic: true);
        else
            selector.RequestNextIntroStep();
    }

    private void OnBoardShown()
    {
        selector.RequestedSteps.OnBoardShown();
        if (steps.IsEmpty || presenter.ActiveStep != null)
            return;
        SavedTutorialRepair.SkipStepsOfOtherBalanceTestGroups();
        var nextIntroStep = selector.IntroSteps.SkipToNextStep();
        // Compares enum values, so it relies on the intro steps up to GoHome having values in
        // playing order. While one of them is next, the return keeps board steps from being
        // considered. Only FirstMerge waits 0.9 seconds.
        if (nextIntroStep != null && nextIntroStep.Id <= FinalIntroStepOnBoard)
        {
            selector.RequestNextIntroStep(nextIntroStep.Id == FirstMerge ? SecondsBeforeFirstStepOpens : 0);
            return;
        }
        selector.IntroSteps.SkipStepsUntil(IntroStepOrder.LastStep);
        SavedTutorialRepair.SkipFirstCloudsAtPlayerLevelTwo();
        SavedTutorialRepair.RestartUnfinishedChestTutorial();
        // This call also skips steps that are already done, so it is needed even though only the
        // null check uses its result.
        var willBoardStepOpen = selector.SkipDoneStepsAndFindDueBoardStep() != null;
        if (!willBoardStepOpen)
            (steps.Find(AutoSpawner) as AutoSpawnerTutorialStep)?.TryOpenPopupForAnyItem();
    }

    /// <summary>
    /// Because of the |=, a later click on a cloud that does not open cannot erase an earlier
    /// opening.
    /// </summary>
    public void OnEvent(BoardEvents.CloudClicked e) => _isBoardCloudDisappearing |= e.IsOpening;

    public void OnEvent(BoardEvents.LevelUpPopupOpening e)
    {
        runner.CancelActiveStep();
        selector.ClearRequestedSteps();
    }

    public void OnEvent(PlayerDataEvents.RewardAnimationStartedOrEnded e)
    {
        if (!e.IsPlaying)
            selector.RequestFinalIntroStepIfNext();
    }

    public void OnEvent(CustomerTaskEvents.NextTasksShown e)
    {
        // Completing task 3 still requests an intro step, but completing task 4 requests nothing.
        if (e.CompletedTask.TaskNo <= FinalIntroTaskNumber)
            selector.RequestNextIntroStep(delaySeconds: 0.3f);
    }

    public void OnEvent(HomeScreenEvents.MakeoverZoomOutFinished e)
    {
        var meta = Player.Meta;
        // At level 1, or if no character has become happy, the intro continues after 1.6 seconds
        // instead of a speech.
        if (e.HasCharacterBecomeHappy && meta.MetaLevel > 1)
            selector.RequestSpeech(Board.BoardData.MakeoverData.FindCharacter(meta.MetaLevel)?.NewRoomTextKeys, CharacterLovesRoom);
        else
        {
            selector.DelayNextStep(PauseAfterMakeoverSeconds);
            selector.RequestNextIntroStep();
        }
    }

    public void OnEvent(HomeScreenEvents.UnlockCharacterClicked e) => selector.RequestSpeech(e.SpeechTextKeys, NewCharacterSpeaks);
}
