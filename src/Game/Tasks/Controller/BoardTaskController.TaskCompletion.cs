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
        var (board, task) = (GetBoard()!, card.BoardTaskItem);
        using var still = _taskStrip.LockScrolling();
        var served = SaveCompletion(task);
        _pendingRewardFlights++;
        var landed = Task.CompletedTask;
        bool isQuiet = false;
        try
        {
            board.IsLevelUpPending = served.CompletesLevel;
            if (served.CompletesLevel)
                SceneController.Instance!.ScreenNavigator.BlockInputUntilLevelUp();
            card.ShowAsCompleted();
            // Whoever wanted the same things sees at once that they are gone.
            UpdateTaskCards();
            board.HighlightDeliverableCells();
            using (task.BoardTaskType == BoardTaskType.Special ? ScreenInput.Block(this) : null)
            {
                await board.FlyItemsToTaskCard(served.DeliveredItemCoordinates, card);
                card.PlayThanksAnimation(served.SpecialTaskReward);
            }
            _taskStrip.OpenRewardsAreaForTask(task);
            // The pieces start from where the card then is.
            await Async.WaitForNextFrame(DestroyToken);
            (float lastCoinLeaves, landed) = board.FlyTaskRewards(task, card.RewardFlightOrigin);
            await Async.Delay(lastCoinLeaves, DestroyToken);
            EventBusRaiser.RaiseBoardItemsChanged(updatesTasks: true);
            await card.PlayLeaveAnimation();
        }
        finally
        {
            if (!IsDestroyed)
            {
                OnRewardsLanded(landed, still, served.CompletesLevel).FireAndForget();
                await _taskStrip.CloseGapAfterCard(card);
                // A level's chest comes before everything else, but short tasks don't wait for it.
                isQuiet = (task.RequiresExistingItems || !IsLevelUpChestPending) && await AddMissingCards(CustomerEntrance.Walking);
            }
        }
        if (task.BoardTaskType != BoardTaskType.Special && (task.RequiresExistingItems || !IsLevelUpChestPending))
            await ShowRatingPromptOrAd(task, isQuiet);
    }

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
    private async Task OnRewardsLanded(Task rewardFlight, IDisposable scrollLock, bool completesLevel)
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
        bool mayAdvertise = AdController?.CanShowInterstitial(isOnHomeScreen: false, !completedTask.RequiresExistingItems) ?? false;
        bool waitsForAd = mayAdvertise && completedTask.BoardTaskType != BoardTaskType.Sweeper;
        await Async.Delay(waitsForAd ? InterstitialDelaySeconds : RatingPromptDelaySeconds, DestroyToken);
        AskForRatingIfDue(!canAskForRating || mayAdvertise);
        if (mayAdvertise)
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
        if (AdController is not { } ads)
            return;
        var (mayAsk, enqueue) = isInterrupted ? ads.GetRatingPromptPermissions() : (true, false);
        if (mayAsk && SceneState != SceneController.State.TUTORIAL && _eventEntity == null)
            RatingHandler.Current?.OpenRatingPopupIfDue(waitsForOtherPopups: enqueue);
    }
}
