/*
 * Shows the done button while a task is ready and takes the card through the end of its task:
 * completed, thanks, departure. ShowTaskAsCompleted sets IsCompleted, which freezes goals and
 * rewards until ForgetTask clears it. The thanks and leave methods then hide the rewards and send
 * the customer off, and ResetCardView undoes the mask and the button state for the next task.
 */
namespace RibbonRoom;

public partial class TaskCardController
{
    public Clip MaskOfLeavingCharacter = null!;
    public AnimationPreset GoalsPanelLeaveAnimation = null!;

    private bool _isDoneButtonShown;

    /// <summary>
    /// Asks the saved board anew instead of relying on the goals last shown on the card.
    /// </summary>
    public bool CanCompleteTask => IsTaskShown && !IsCompleted && CustomerTask.CanBeCompleted(BoardSession.SavedBoard);

    public void OnDoneButtonClicked() => Strip.ServingPlace.OnDoneButtonTapped(this);

    public virtual void ShowTaskAsCompleted()
    {
        // Must come before the button update: with isReady false, only this flag keeps the ready
        // frame visible while the button disappears.
        IsCompleted = true;
        Customer.OnServed();
        UpdateReadyFrameAndDoneButton(isReady: false);
        Goals.HideCheckMarks();
        SoundEffects.Play(SoundController.Sounds.BoardTaskDone);
    }

    /// <summary>Plays the animation in which the customer thanks the player, after the items have reached the card.</summary>
    public void PlayCustomerThanksAnimation()
    {
        RewardsPanel.SetPanelVisible(isVisible: false);
        Customer.Thank();
    }

    /// <summary>Plays the animation in which the customer leaves. Then the customer's stand disappears.</summary>
    public Task PlayCustomerLeaveAnimation()
    {
        Customer.Leave();
        MaskOfLeavingCharacter.Enabled = true;
        // The returned task follows the goals panel's animation and is tied to DestroyToken; the
        // customer's own animation is not awaited here.
        return GoalsPanelLeaveAnimation.StartAnimation(GoalsPanelNode).WaitForEnd(DestroyToken);
    }

    private void UpdateReadyFrameAndDoneButton(bool isReady)
    {
        TaskReadyFrame.SetActive(isReady || IsCompleted);
        bool isButtonShown = isReady && !IsCompleted;
        // Repeated goal updates with the same result end here, so they do not restart the button's
        // tweens.
        if (isButtonShown == _isDoneButtonShown)
            return;
        _isDoneButtonShown = isButtonShown;
        DoneButtonNode.KillTweens();
        if (!isButtonShown)
        {
            AnimationPreset.HideWithPop(DoneButtonNode);
            return;
        }
        DoneButtonNode.SetActive(true);
        // The second animation starts only once the pop-in is complete, so the two do not scale
        // the button at the same time.
        AnimationPreset
            .GetByName("PopIn")
            .StartAnimation(DoneButtonNode)
            .OnComplete(() => AnimationPreset.GetByName("ScrollableAreaTaskGoScale").StartAnimation(DoneButtonNode));
    }
}
