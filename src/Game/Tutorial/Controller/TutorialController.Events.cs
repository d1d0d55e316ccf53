/*
 * Turns game events and calls from popups into tutorial steps that open, complete or break off. A
 * camera change ends the open step and drops what was requested; once the new camera has arrived,
 * tutorials begin again for home or for the board. Between those moments, served tasks, the
 * makeover and character speeches complete the open step or bring up the next one. The flags for
 * camera, level-up and cloud carry state from one event to a later one.
 */
using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// Triggers, screens, tasks and the makeover.
public sealed partial class TutorialController
    : IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>,
        IEventReceiver<BoardEvent.TutorialLevelUpEvent>,
        IEventReceiver<EntityUpdateEvent.RewardAnimationStatusChange>,
        IEventReceiver<TaskEvent.TaskServed>,
        IEventReceiver<TaskEvent.NextTasksShown>,
        IEventReceiver<MetaEvent.MetaZoomOutFinish>,
        IEventReceiver<MetaEvent.UnlockCharacterClicked>,
        IEventReceiver<BoardEvent.CloudDestroy>
{
    private const int LastTaughtTask = 3;
    private const float LongestDelivery = 6;

    /// <summary>A makeover is admired before the dim comes back.</summary>
    private const float AdmiringSeconds = 1.6f;

    /// <summary>So is the room that a parting cloud gives.</summary>
    private const float CloudPartingSeconds = 1.1f;

    /// <summary>
    /// The first is false from a camera request until that change completes; the second stays true
    /// from a cloud's destruction until the camera next arrives at the board.
    /// </summary>
    private bool _cameraChangeProcessed,
        _isCloudParting;

    /// <summary>The feature that explains itself is over.</summary>
    public void BreakOffSequence()
    {
        // Read before Clear, because afterwards the sequence can no longer tell whether the open
        // step belonged to it.
        var isOpen = SequentialTutorial.IsNext(ActiveIndex);
        SequentialTutorial.Clear();
        if (isOpen)
            BreakOffOpenStep();
    }

    /// <summary>A popup shows the button that the step is about.</summary>
    public void HandButton(TutorialIndex index, Node button)
    {
        if (GetTutorialStep(index) is not HandedButtonStep step)
            return;
        step.Take(button);
        if (step.IsActive)
            UpdateStep();
        else
            HandOver(step.Index);
    }

    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        _cameraChangeProcessed = false;
        // These steps point at the way to the other screen, or make way for it.
        if (ActiveIndex is GoHome or BackToBoard or SecondMakeover or PlayLevelTwo)
        {
            // Leaving during SecondMakeover already does what PlayLevelTwo asks for, so that step
            // is recorded too and does not come up later.
            if (ActiveIndex == SecondMakeover)
                AddComplete(PlayLevelTwo);
            CompleteOpenStep();
        }
        // Any other open step ends here without being completed.
        BreakOffOpenStep();
        ForgetRequests();
        _left.Clear();
        Guide.HideAll();
        if (BoardController.IsInitialized)
            PrepareTutorialActiveRewardIfAvailable();
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        _cameraChangeProcessed = true;
        if (e.CurrentCamera != e.CameraController.GameplayCamera)
        {
            // Returns before the cloud flag is reset, so a cloud destroyed before a visit home
            // still delays the first lesson back on the board.
            BeginAtHome();
            return;
        }
        _levelUpActive = false;
        BeginOnBoard();
        // Checked after BeginOnBoard, so that requests it has made count. With nothing due, the
        // player is not held up.
        if (_isCloudParting && (_requests.Count > 0 || IsBoardLessonDue))
            _holdSeconds = _delaySeconds = CloudPartingSeconds;
        _isCloudParting = false;
    }

    public void OnEvent(BoardEvent.CloudDestroy e) => _isCloudParting = true;

    public void OnEvent(BoardEvent.TutorialLevelUpEvent e)
    {
        _levelUpActive = true;
        BreakOffOpenStep();
        ForgetRequests();
    }

    /// <summary>The last reward of a level has landed.</summary>
    public void EndLevelUp() => _levelUpActive = false;

    public void OnEvent(EntityUpdateEvent.RewardAnimationStatusChange e)
    {
        // An animation start leaves the flag as it was, and an end clears it; this line can never
        // turn it on.
        _levelUpActive &= e.IsStart;
        if (!e.IsStart)
            OfferTheWayBack();
    }

    public void OnEvent(TaskEvent.TaskServed e)
    {
        if (ActiveTutorialStep is not DeliveryStep)
            return;
        CompleteOpenStep();
        Hold(LongestDelivery);
    }

    public void OnEvent(TaskEvent.NextTasksShown e)
    {
        // Serving task 3 still opens a step; serving task 4 does not.
        if (e.Served.TaskNo <= LastTaughtTask)
            OpenTutorialStepIfAny(delay: 0.3f);
    }

    public void OnMakeoverListOpened()
    {
        // A missing next step also fails this pattern and returns.
        if (TutorialSteps.Count == 0 || FindNextTutorialStep()?.Index is not (MakeoverButton or FirstMakeover))
            return;
        Finish(MakeoverButton);
        AddComplete(MakeoverButton);
        OpenTutorialStepIfAny();
    }

    public void OnEvent(MetaEvent.MetaZoomOutFinish e)
    {
        var meta = BoardEntity.Meta;
        // At level 1, or without a change to happy, no character speaks and the next step follows
        // after the admiring pause.
        if (e.ChangedToHappy && meta.MetaLevel > 1)
            CharacterTextStep(
                BoardController.BoardData.MetaData.GetMetaCharacter(meta.MetaLevel)?.BackgroundChangeText,
                CharacterLovesRoom
            );
        else
        {
            _delaySeconds = AdmiringSeconds;
            OpenTutorialStepIfAny();
        }
    }

    public void OnEvent(MetaEvent.UnlockCharacterClicked e) => CharacterTextStep(e.CharacterText, NewCharacterSpeaks);

    /// <summary>The player has closed what led her away from the next customer.</summary>
    public void OfferTheWayBack()
    {
        if (FindNextTutorialStep()?.Index == LastLinearStep)
            OpenTutorialStepIfAny();
    }

    private void CharacterTextStep(List<string>? text, TutorialIndex index)
    {
        if (GetTutorialStep(index) is not { } step)
            return;
        // Set before the step is handed over, so it opens with this speech; a null text becomes an
        // empty list.
        step.Config.TextBoxText = text ?? [];
        HandOver(index);
    }
}
