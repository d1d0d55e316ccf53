namespace RibbonRoom;

/// <summary>Completes a task after the tap on its done button, and continues with the next customers.</summary>
public sealed class TaskCompletionSequence(BoardController board, TaskStripController strip, CustomerTaskController customers)
{
    private readonly TaskFlights _flights = new(
        board.Session,
        board.Grid,
        new(board.Session),
        board.Selection,
        board.MergeParticleController,
        board.Node
    );
    private readonly PromptsAfterTask _prompts = new(board.Session, customers.DestroyToken);
    private int _runningTaskCompletionCount,
        _runningRewardFlightCount;

    /// <summary>True from the tap on the done button until the next customers have appeared and an ad, if one is due, was opened.</summary>
    public bool IsRunning => _runningTaskCompletionCount > 0;

    /// <summary>True while the rewards of a completed task fly to the player.</summary>
    public bool AreRewardsFlying => _runningRewardFlightCount > 0;

    /// <summary>True while the save is changed. The cards of the next tasks must wait until the customer has left.</summary>
    public bool IsSaving { get; private set; }

    public async Task CompleteTask(TaskCardController card)
    {
        _runningTaskCompletionCount++;
        try
        {
            await SaveTaskCompletionAndAnimate(card);
        }
        finally
        {
            _runningTaskCompletionCount--;
        }
    }

    /// <summary>Saves the completion first and then plays the animations, so that nothing is lost if they are interrupted.</summary>
    private async Task SaveTaskCompletionAndAnimate(TaskCardController card)
    {
        var task = card.CustomerTask;
        bool isSpecialTask = task.BoardTaskType == BoardTaskType.Special;
        // The strip is unlocked when the rewards have landed, or at the latest when this method ends.
        using var scrollLock = strip.Scrolling.Lock();
        var completion = SaveTaskCompletion(task);
        _runningRewardFlightCount++;
        var rewardFlight = Task.CompletedTask;
        bool canAskForRatingAtOnce = false;
        try
        {
            ShowTaskCompletion(card, completion.HasCompletedLevel);
            using (isSpecialTask ? InputBlocker.Block(customers) : null)
            {
                await _flights.FlyItemsToTaskCard(completion.DeliveredItemCoordinates, card);
                if (completion.SpecialTaskReward != null)
                    SpecialTaskPopup.ShowReward(card, completion.SpecialTaskReward);
                card.PlayCustomerThanksAnimation();
            }
            strip.ReserveSpaceForTaskRewards(task);
            // Waits for the next frame, because the card, from which the rewards fly, has its final position only then.
            await Async.WaitForNextFrame(customers.DestroyToken);
            (float secondsUntilLastCoinLeaves, rewardFlight) = _flights.FlyTaskRewards(task, card.RewardFlightOrigin);
            await Async.Delay(secondsUntilLastCoinLeaves, customers.DestroyToken);
            customers.MarkRequiredItems();
            await card.PlayCustomerLeaveAnimation();
        }
        finally
        {
            if (!customers.IsDestroyed)
            {
                EndRewardFlightAndContinueGame(rewardFlight, scrollLock, completion.HasCompletedLevel).FireAndForget();
                canAskForRatingAtOnce = await RemoveCardAndAddNextCustomers(card, task);
            }
        }
        if (!isSpecialTask && !MustCustomersWaitForLevelUpChest(task))
            await _prompts.ShowGameRatingPromptOrAd(task, canAskForRatingAtOnce);
    }

    /// <returns>True if the player can be asked for a rating at once.</returns>
    private async Task<bool> RemoveCardAndAddNextCustomers(TaskCardController card, CustomerTask completedTask)
    {
        strip.UpdateMakeoverIconIfCardsCanMove();
        await strip.Cards.CloseGapOfCompletedCard(card);
        if (MustCustomersWaitForLevelUpChest(completedTask))
            return false;
        return await customers.AddAndRevealMissingTaskCards(CustomerArrivalType.Walking);
    }

    private void ShowTaskCompletion(TaskCardController card, bool completesLevel)
    {
        board.Session.HasLastRewardCompletedLevel = completesLevel;
        if (completesLevel)
            BoardSceneController.Instance!.ScreenNavigator.BlockInputUntilLevelUp();
        card.ShowTaskAsCompleted();
        // Updates the other cards at once, because they may need the same items, which are gone now.
        customers.UpdateTaskCards();
    }

    private bool MustCustomersWaitForLevelUpChest(CustomerTask completedTask) =>
        customers.IsLevelUpChestUnopened && !completedTask.RequiresOnlyOwnedItems;

    /// <summary>
    /// Completes the task in the save. No cards are added meanwhile, because the cards of the next tasks must wait until this customer has
    /// left.
    /// </summary>
    private CustomerTaskCompletion SaveTaskCompletion(CustomerTask task)
    {
        IsSaving = true;
        try
        {
            return CustomerTaskCompletion.CompleteTask(task, board.Session);
        }
        finally
        {
            IsSaving = false;
        }
    }

    /// <summary>
    /// Waits until the rewards have landed, and then unlocks the strip. If the player has reached a new level, opens the level-up chest,
    /// unless it is already open.
    /// </summary>
    private async Task EndRewardFlightAndContinueGame(Task rewardFlight, IDisposable scrollLock, bool completesLevel)
    {
        await rewardFlight;
        scrollLock.Dispose();
        _runningRewardFlightCount--;
        if (completesLevel)
            OpenPendingLevelUpPopup();
        else
            PopupManager.RequestCheckForDuePopups();
    }

    /// <summary>Opens a pending level-up popup if no flying star has opened it. Otherwise, the input would stay blocked.</summary>
    private void OpenPendingLevelUpPopup()
    {
        if (board.Session.User.IsLevelUpPending())
            CurrentGame.LevelUpController?.OpenLevelUpPopup();
    }
}
