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

    /// <summary>There is nothing more to be had from her card.</summary>
    public virtual void ShowAsCompleted()
    {
        _state.IsCompleted = true;
        ShowDoneButton(false);
        GoalViews.ForEach(view => AnimationLoop.HideWithPop(view.CheckMark));
        SoundEffects.Play(SoundController.Sounds.BoardTaskDone);
    }

    /// <summary>Her things have arrived.</summary>
    /// <param name="specialTaskReward">The reward box of a story flies from the card into its popup.</param>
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

    /// <summary>She goes, and the stand sinks after her.</summary>
    public Task PlayLeaveAnimation()
    {
        SetCharacterState(CharacterState.Down);
        LeavingCharacterMask.Enabled = true;
        return StandLeaveLoop.StartAnimation(StandNode).WaitForEnd(DestroyToken);
    }

    private void OpenSpecialTaskRewardPopup(GrantedRewards reward)
    {
        CurrentGame.ShownBoard?.BlockAutoSpawners();
        SpecialTaskPopup.Open(SpecialTask, SpecialTaskPopupStep.BoxArrives, reward);
        PopupManager.FindActivePopup<SpecialTaskPopup>()?.FlyInRewardBox(RewardsPanel.SpecialTaskRewardImage.Node);
    }
}
