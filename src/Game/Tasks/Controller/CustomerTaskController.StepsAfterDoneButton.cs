namespace RibbonRoom;

public partial class CustomerTaskController
{
    private const float DelayBeforeGameRatingPopupSeconds = 0.4f;
    private const float DelayBeforeAdSeconds = 1.1f;

    private int _runningTaskCompletionCount,
        _runningRewardFlightCount;
    private bool _isSavingTaskCompletion;

    /// <summary>True from the tap on the done button until the next customers have appeared and an ad, if one is due, was opened.</summary>
    public bool IsCompletingTask => _runningTaskCompletionCount > 0;

    /// <summary>True while the rewards of a completed task fly to the player.</summary>
    public bool AreRewardsFlying => _runningRewardFlightCount > 0;

    private static AdController? AdController => AdController.Instance;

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
        var board = GetBoardController()!;
        var task = card.CustomerTask;
        bool isSpecialTask = task.BoardTaskType == BoardTaskType.Special;
        // The strip is unlocked when the rewards have landed, or at the latest when this method ends.
        using var scrollLock = _taskStrip.LockScrolling();
        var completion = SaveTaskCompletion(task);
        _runningRewardFlightCount++;
        var rewardFlight = Task.CompletedTask;
        bool canAskForRatingAtOnce = false;
        try
        {
            ShowTaskCompletion(card, board, completion.HasCompletedLevel);
            using (isSpecialTask ? InputBlocker.Block(this) : null)
            {
                await board.TaskFlights.FlyItemsToTaskCard(completion.DeliveredItemCoordinates, card);
                card.PlayCustomerThanksAnimation(completion.SpecialTaskReward);
            }
            _taskStrip.ReserveSpaceForTaskRewards(task);
            // Waits for the next frame, because the card, from which the rewards fly, has its final position only then.
            await Async.WaitForNextFrame(DestroyToken);
            (float secondsUntilLastCoinLeaves, rewardFlight) = board.TaskFlights.FlyTaskRewards(task, card.RewardFlightOrigin);
            await Async.Delay(secondsUntilLastCoinLeaves, DestroyToken);
            EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
            await card.PlayCustomerLeaveAnimation();
        }
        finally
        {
            if (!IsDestroyed)
            {
                EndRewardFlightAndContinueGame(rewardFlight, scrollLock, completion.HasCompletedLevel).FireAndForget();
                canAskForRatingAtOnce = await RemoveCardAndAddNextCustomers(card, task);
            }
        }
        if (!isSpecialTask && !MustCustomersWaitForLevelUpChest(task))
            await ShowGameRatingPromptOrAd(task, canAskForRatingAtOnce);
    }

    /// <returns>True if the player can be asked for a rating at once.</returns>
    private async Task<bool> RemoveCardAndAddNextCustomers(TaskCardController card, CustomerTask completedTask)
    {
        await _taskStrip.CloseGapOfCompletedCard(card);
        if (MustCustomersWaitForLevelUpChest(completedTask))
            return false;
        return await AddAndRevealMissingTaskCards(CustomerArrivalType.Walking);
    }

    private void ShowTaskCompletion(TaskCardController card, BoardController board, bool completesLevel)
    {
        board.Session.IsLevelUpPending = completesLevel;
        if (completesLevel)
            BoardSceneController.Instance!.ScreenNavigator.BlockInputUntilLevelUp();
        card.ShowTaskAsCompleted();
        // Updates the other cards at once, because they may need the same items, which are gone now.
        UpdateTaskCards();
        board.ItemMarks.HighlightDeliverableItems();
    }

    private bool MustCustomersWaitForLevelUpChest(CustomerTask completedTask) =>
        IsLevelUpChestUnopened && !completedTask.RequiresOnlyOwnedItems;

    /// <summary>
    /// Completes the task in the save. No cards are added meanwhile, because the cards of the next tasks must wait until this customer has
    /// left.
    /// </summary>
    private CustomerTaskCompletion SaveTaskCompletion(CustomerTask task)
    {
        _isSavingTaskCompletion = true;
        try
        {
            return CustomerTaskCompletion.CompleteTask(task, _board!);
        }
        finally
        {
            _isSavingTaskCompletion = false;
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
            GetBoardController()?.TaskFlights.OpenPendingLevelUpPopup();
        else
            PopupManager.RequestCheckForDuePopups();
    }

    private async Task ShowGameRatingPromptOrAd(CustomerTask completedTask, bool canAskForRatingAtOnce)
    {
        bool canShowAd = AdController?.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, !completedTask.RequiresOnlyOwnedItems)
            ?? false;
        bool isSweeperTask = completedTask.BoardTaskType == BoardTaskType.Sweeper;
        await Async.Delay(canShowAd && !isSweeperTask ? DelayBeforeAdSeconds : DelayBeforeGameRatingPopupSeconds, DestroyToken);
        OpenGameRatingPopupIfDue(skipsAdCheck: canAskForRatingAtOnce && !canShowAd);
        if (canShowAd)
        {
            AdController?.TryShowInterstitial(
                completedTask.BoardTaskType == BoardTaskType.Short
                    ? AnalyticsEvents.AnalyticsReasonPrefix.ShortTask
                    : AnalyticsEvents.AnalyticsReasonPrefix.Board
            );
            // Starts the next tutorial step only after the next frame, in which the ad opens. During a tutorial step, no ad may open.
            await Async.WaitForNextFrame(DestroyToken);
        }
        else
            AdController?.CountInterstitialAsMissingIfNotLoaded();
        EventBus<CustomerTaskEvents.NextTasksShown>.Raise(new(completedTask));
    }

    private void OpenGameRatingPopupIfDue(bool skipsAdCheck)
    {
        var ads = AdController;
        if (ads == null)
            return;
        var (canAsk, waitsForOtherPopups) = skipsAdCheck ? (true, false) : ads.InterstitialRules.CheckIfRatingPopupCanOpenOrMustWait();
        if (canAsk && SceneState != BoardSceneController.State.TUTORIAL && !_board!.IsEventBoard)
            GameRatingHandler.Current?.OpenRatingPopupIfDue(waitsForOtherPopups);
    }
}
