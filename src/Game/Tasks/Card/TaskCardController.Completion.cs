namespace RibbonRoom;

public partial class TaskCardController
{
    public bool CanCompleteTask =>
        IsTaskShown
        && !IsCompleted
        && (_eventEntity != null ? BoardTaskItem.CanBeCompleted(_eventEntity) : BoardTaskItem.CanBeCompleted(BoardEntity));

    public void OnDoneClicked()
    {
        if (CanCompleteTask && CurrentGame.ShownBoard.IsAlive())
            _boardTaskController.CompleteTask(this).FireAndForget();
    }

    /// <summary>Shows the card as completed: hides the done button and the check marks.</summary>
    public virtual void ShowAsCompleted()
    {
        _state.IsCompleted = true;
        SetDoneButtonShown(false);
        GoalViews.ForEach(view => AnimationLoop.HideWithPop(view.CheckMark));
        SoundEffects.Play(SoundController.Sounds.BoardTaskDone);
    }

    /// <summary>Plays the customer's thanks, after the items have reached the card.</summary>
    /// <param name="specialTaskReward">
    /// The reward of a special task, or null for other tasks. Its box flies from the card into the special task's popup.
    /// </param>
    public void PlayThanksAnimation(GrantedRewards? specialTaskReward)
    {
        if (specialTaskReward is { Rewards.Count: > 0 })
            OpenSpecialTaskRewardPopup(specialTaskReward);
        else if (specialTaskReward != null)
            CurrentGame.ShownBoard?.TaskStripController.SpecialTaskIconCreator?.CreateIconIfDue();
        RewardsPanel.SetVisible(isVisible: false);
        CharacterFigure.PlayClip("THANKS_ANIM");
        ThanksParticles.Play();
    }

    /// <summary>The customer leaves, and the stand disappears after that.</summary>
    public Task PlayLeaveAnimation()
    {
        SetCharacterState(CharacterState.Down);
        LeavingCharacterMask.Enabled = true;
        return TaskStandLeaveLoop.StartAnimation(TaskStandNode).WaitForEnd(DestroyToken);
    }

    private void OpenSpecialTaskRewardPopup(GrantedRewards reward)
    {
        CurrentGame.ShownBoard?.BlockAutoSpawners();
        SpecialTaskPopup.Open(SpecialTask, SpecialTaskPopupStep.BoxArrives, reward);
        PopupManager.FindActivePopup<SpecialTaskPopup>()?.FlyInRewardBox(RewardsPanel.SpecialTaskRewardImage.Node);
    }
}
