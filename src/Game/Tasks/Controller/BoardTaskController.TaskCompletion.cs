namespace RibbonRoom;

// From the tap on a card's button to the next customer.
public partial class BoardTaskController
{
    private const float RatingPromptDelaySeconds = 0.4f;
    private const float InterstitialDelaySeconds = 1.1f;

    private int _runningCompletions,
        _pendingRewardFlights;
    private bool _isSavingCompletion;

    /// <summary>From the tap on "Done!" until the next customers stand there, and an ad has had its moment.</summary>
    public bool IsCompletingTask => _runningCompletions > 0;

    /// <summary>Somebody has been served, and what she pays has yet to land.</summary>
    public bool AreRewardsFlying => _pendingRewardFlights > 0;

    private static AdController? AdController => AdController.Instance;

    public async Task CompleteTask(TaskCardController card)
    {
        _runningCompletions++;
        try
        {
            await SaveAndAnimateCompletion(card);
        }
        finally
        {
            _runningCompletions--;
        }
    }

    /// <summary>The record comes first. All else shows it, and may end anywhere: whoever is open there and has no card comes in.</summary>
    private async Task SaveAndAnimateCompletion(TaskCardController card)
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
            board.IsLevelUpPending = completion.CompletesLevel;
            if (completion.CompletesLevel)
                SceneController.Instance!.ScreenNavigator.BlockInputUntilLevelUp();
            card.ShowAsCompleted();
            // Whoever wanted the same things sees at once that they are gone.
            UpdateTaskCards();
            board.HighlightDeliverableCells();
            using (isSpecialTask ? ScreenInput.Block(this) : null)
            {
                await board.FlyItemsToTaskCard(completion.DeliveredItemCoordinates, card);
                card.PlayThanksAnimation(completion.SpecialTaskReward);
            }
            _taskStrip.OpenRewardsAreaForTask(task);
            // The pieces start from where the card then is.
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
                FinishAfterRewardFlight(rewardFlight, scrollLock, completion.CompletesLevel).FireAndForget();
                await _taskStrip.CloseGapAfterCard(card);
                if (!MustWaitForLevelUpChest(task))
                    canAskForRating = await AddMissingCards(CustomerEntrance.Walking);
            }
        }
        if (!isSpecialTask && !MustWaitForLevelUpChest(task))
            await ShowRatingPromptOrAd(task, canAskForRating);
    }

    // A level's chest comes before everything else, but short tasks don't wait for it.
    private bool MustWaitForLevelUpChest(BoardTaskItem completedTask) => IsLevelUpChestPending && !completedTask.RequiresExistingItems;

    /// <summary>Whoever follows her is found meanwhile, but doesn't push in before she has paid.</summary>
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
    /// When all has landed, the strip is free, and a level's chest opens unless its last star has done that. Without one it is the moment
    /// for what the delivery has led to, such as the offer to trade in what nobody wants any more.
    /// </summary>
    private async Task FinishAfterRewardFlight(Task rewardFlight, IDisposable scrollLock, bool completesLevel)
    {
        await rewardFlight;
        scrollLock.Dispose();
        _pendingRewardFlights--;
        if (completesLevel)
            GetBoard()?.OpenPendingLevelUpPopup();
        else
            PopupManager.RequestPopupCheck();
    }

    /// <summary>The moment for a rating, for an ad and for the next lesson.</summary>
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
            // It comes with the next frame, and never into a lesson.
            await Async.WaitForNextFrame(DestroyToken);
        }
        else
            AdController?.CountMissingInterstitial();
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
