namespace RibbonRoom;

// The completion of a task: from the tap on the done button until the next customers are there.
public partial class BoardTaskController
{
    private const float RatingPromptDelaySeconds = 0.4f;
    private const float InterstitialDelaySeconds = 1.1f;

    private int _runningCompletions,
        _pendingRewardFlights;
    private bool _isSavingCompletion;

    /// <summary>True from the tap on the done button until the next customers are there and an ad had the chance to appear.</summary>
    public bool IsCompletingTask => _runningCompletions > 0;

    /// <summary>True while the rewards of a completed task fly to the player.</summary>
    public bool AreRewardsFlying => _pendingRewardFlights > 0;

    private static AdController? AdController => AdController.Instance;

    public async Task CompleteTask(TaskCardController card)
    {
        _runningCompletions++;
        try
        {
            await SaveCompletionAndPlayAnimations(card);
        }
        finally
        {
            _runningCompletions--;
        }
    }

    /// <summary>
    /// Saves the completion before the animations, so the animations may stop at any point. Open tasks without a card get one later.
    /// </summary>
    private async Task SaveCompletionAndPlayAnimations(TaskCardController card)
    {
        var board = GetBoard()!;
        var task = card.BoardTaskItem;
        bool isSpecialTask = task.BoardTaskType == BoardTaskType.Special;
        using var scrollLock = _taskStrip.LockScrolling();
        var completion = SaveCompletion(task);
        _pendingRewardFlights++;
        var rewardFlight = Task.CompletedTask;
        bool canAskForRating = false;
        try
        {
            ShowCompletion(card, board, completion.CompletesLevel);
            using (isSpecialTask ? ScreenInput.Block(this) : null)
            {
                await board.FlyItemsToTaskCard(completion.DeliveredItemCoordinates, card);
                card.PlayThanksAnimation(completion.SpecialTaskReward);
            }
            _taskStrip.OpenRewardsAreaForTask(task);
            // In the next frame the card has its final position, from which the rewards start.
            await Async.WaitForNextFrame(DestroyToken);
            (float secondsUntilLastCoinLeaves, rewardFlight) = board.FlyTaskRewards(task, card.RewardFlightOrigin);
            await Async.Delay(secondsUntilLastCoinLeaves, DestroyToken);
            EventBusRaiser.RaiseBoardItemsChanged(updatesTasks: true);
            await card.PlayLeaveAnimation();
        }
        finally
        {
            if (!IsDestroyed)
            {
                FinishCompletionAfterRewardFlight(rewardFlight, scrollLock, completion.CompletesLevel).FireAndForget();
                await _taskStrip.CloseGapAfterCard(card);
                if (!MustWaitForLevelUpChest(task))
                    canAskForRating = await AddMissingCards(CustomerEntrance.Walking);
            }
        }
        if (!isSpecialTask && !MustWaitForLevelUpChest(task))
            await ShowRatingPromptOrAd(task, canAskForRating);
    }

    private void ShowCompletion(TaskCardController card, BoardController board, bool completesLevel)
    {
        board.IsLevelUpPending = completesLevel;
        if (completesLevel)
            SceneController.Instance!.ScreenNavigator.BlockInputUntilLevelUp();
        card.ShowAsCompleted();
        // Other cards that need the same items show at once that the items are gone.
        UpdateTaskCards();
        board.HighlightDeliverableCells();
    }

    // True if the next customers must wait until the player has opened the level-up chest. They do not wait after a short task.
    private bool MustWaitForLevelUpChest(BoardTaskItem completedTask) => IsLevelUpChestPending && !completedTask.RequiresExistingItems;

    /// <summary>
    /// Completes the task in the save, which also opens the next tasks. Their cards must wait until this customer has left.
    /// </summary>
    private TaskCompletionResult SaveCompletion(BoardTaskItem task)
    {
        _isSavingCompletion = true;
        try
        {
            return TaskCompletionResult.CompleteTask(task, _boardEntity!, _boardData, _eventEntity);
        }
        finally
        {
            _isSavingCompletion = false;
        }
    }

    /// <summary>
    /// Waits for the rewards to land. Then unlocks the strip, and opens the level-up chest if it is not open yet. Without a new level,
    /// checks for popups that the completed task may have made due.
    /// </summary>
    private async Task FinishCompletionAfterRewardFlight(Task rewardFlight, IDisposable scrollLock, bool completesLevel)
    {
        await rewardFlight;
        scrollLock.Dispose();
        _pendingRewardFlights--;
        if (completesLevel)
            GetBoard()?.OpenPendingLevelUpPopup();
        else
            PopupManager.RequestPopupCheck();
    }

    /// <summary>Asks for a rating or shows an ad, and then starts the next tutorial step.</summary>
    private async Task ShowRatingPromptOrAd(BoardTaskItem completedTask, bool canAskForRating)
    {
        bool canShowAd = AdController?.CanShowInterstitial(isOnHomeScreen: false, !completedTask.RequiresExistingItems) ?? false;
        bool waitsForAd = canShowAd && completedTask.BoardTaskType != BoardTaskType.Sweeper;
        await Async.Delay(waitsForAd ? InterstitialDelaySeconds : RatingPromptDelaySeconds, DestroyToken);
        AskForRatingIfDue(isInterrupted: !canAskForRating || canShowAd);
        if (canShowAd)
        {
            AdController?.TryShowInterstitial(
                completedTask.BoardTaskType == BoardTaskType.Short ? ReportEvents.ReasonPrefix.ShortTask : ReportEvents.ReasonPrefix.Board
            );
            // The ad opens in the next frame, and must not open during a tutorial step.
            await Async.WaitForNextFrame(DestroyToken);
        }
        else
            AdController?.CountInterstitialIfMissing();
        EventBus<TaskEvents.NextTasksShown>.Raise(new(completedTask));
    }

    private void AskForRatingIfDue(bool isInterrupted)
    {
        var ads = AdController;
        if (ads == null)
            return;
        var (canAsk, waitsForOtherPopups) = isInterrupted ? ads.GetRatingPromptPermissions() : (true, false);
        if (canAsk && SceneState != SceneController.State.TUTORIAL && _eventEntity == null)
            RatingHandler.Current?.OpenRatingPopupIfDue(waitsForOtherPopups);
    }
}
