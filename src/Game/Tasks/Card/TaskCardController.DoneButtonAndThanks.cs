namespace RibbonRoom;

public partial class TaskCardController
{
    public bool CanCompleteTask => IsTaskShown && !IsCompleted && CustomerTask.CanBeCompleted(BoardSession.SavedBoard);

    public void OnDoneButtonClicked()
    {
        if (!CurrentGame.ShownBoard.IsAlive())
            return;
        var card = _customerTaskController.FindCardMeantByTap(this);
        if (card is { CanCompleteTask: true })
            _customerTaskController.Completion!.CompleteTask(card).FireAndForget();
    }

    public virtual void ShowTaskAsCompleted()
    {
        _cardState.IsCompleted = true;
        UpdateReadyFrameAndDoneButton(isReady: false);
        GoalViews.ForEach(view => AnimationPreset.HideWithPop(view.CheckMark));
        SoundEffects.Play(SoundController.Sounds.BoardTaskDone);
    }

    /// <summary>Plays the animation in which the customer thanks the player, after the items have reached the card.</summary>
    /// <param name="specialTaskReward">
    /// The reward of a special task, or null for other tasks. Its box flies from the card into the special task's popup.
    /// </param>
    public void PlayCustomerThanksAnimation(GrantedRewards? specialTaskReward)
    {
        if (specialTaskReward is { Rewards.Count: > 0 })
            OpenSpecialTaskRewardPopup(specialTaskReward);
        else if (specialTaskReward != null)
            CurrentGame.ShownBoard?.ScreenParts.TaskStripController.SpecialTaskIconCreator?.CreateIconIfDue();
        RewardsPanel.SetPanelVisible(isVisible: false);
        CharacterFigure.PlayClip("THANKS_ANIM");
        ThanksParticles.Play();
    }

    /// <summary>Plays the animation in which the customer leaves. Then the customer's stand disappears.</summary>
    public Task PlayCustomerLeaveAnimation()
    {
        SetCharacterState(CharacterState.Down);
        MaskOfLeavingCharacter.Enabled = true;
        return GoalsPanelLeaveAnimation.StartAnimation(GoalsPanelNode).WaitForEnd(DestroyToken);
    }

    private void OpenSpecialTaskRewardPopup(GrantedRewards reward)
    {
        CurrentGame.ShownBoard?.SpawnerControl.BlockAutoSpawners();
        SpecialTaskPopup.Open(SpecialTask, SpecialTaskPopupPage.BoxArrives, reward);
        PopupManager.FindActivePopup<SpecialTaskPopup>()?.StartRewardBoxFlight(RewardsPanel.SpecialTaskRewardImage.Node);
    }
}
