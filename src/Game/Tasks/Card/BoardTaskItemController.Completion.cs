namespace RibbonRoom;

public partial class BoardTaskItemController
{
    public bool IsTaskReadyToDone =>
        IsShowingTask
        && !IsCompleted
        && (_eventEntity != null ? BoardTaskItem.ReadyToDone(_eventEntity) : BoardTaskItem.ReadyToDone(BoardEntity));

    public void DoneClicked()
    {
        if (IsTaskReadyToDone && CurrentGame.ShownBoard.IsAlive())
            _boardTaskController.Serve(this).Forget();
    }

    /// <summary>There is nothing more to be had from her card.</summary>
    public virtual void ShowServed()
    {
        _data.IsCompleted = true;
        ArrangeDoneUIActiveNess(false);
        GoalUIList.ForEach(view => AnimationLoop.PopAway(view.TickUI));
        SoundRaiser.Raise(SoundController.Sounds.BoardTaskDone);
    }

    /// <summary>Her things have arrived.</summary>
    /// <param name="chapterReward">The reward box of a story flies from the card into its popup.</param>
    public void Thank(GrantedRewards? chapterReward)
    {
        if (chapterReward is { Prizes.Count: > 0 })
            ShowChapterReward(chapterReward);
        else if (chapterReward != null)
            CurrentGame.ShownBoard?.BoardScrollableAreaController.SpecialTaskIconCreator?.ProcessSpecialTaskIconCreation();
        BoardTaskItemCurrencyPanelView.SetActiveness(enable: false);
        CharAnimGraphic.Play("THANKS_ANIM");
        ThanksParticle.Play();
    }

    /// <summary>She goes, and the stand sinks after her.</summary>
    public Task Leave()
    {
        SetCharAnim(CharState.Down);
        TopMask.Enabled = true;
        return TaskDoneStandAnimationLoop.StartAnim(Stand).Wait(Life);
    }

    private void ShowChapterReward(GrantedRewards reward)
    {
        CurrentGame.ShownBoard?.BlockAutoSpawners();
        SpecialTaskPopup.Open(Chapter, SpecialTaskPopupStep.BoxArrives, reward);
        PopupManager.GetActivePopup<SpecialTaskPopup>()?.TakeBox(BoardTaskItemCurrencyPanelView.SpecialTaskImage.Node);
    }
}
