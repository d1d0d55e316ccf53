namespace RibbonRoom;

/// <summary>Asks the player for a rating or shows an ad after a task, if one of them is due.</summary>
public sealed class PromptsAfterTask(BoardSession board, CancellationToken boardDestroyed)
{
    private const float DelayBeforeGameRatingPopupSeconds = 0.4f;
    private const float DelayBeforeAdSeconds = 1.1f;

    private static AdController? AdController => AdController.Instance;

    public async Task ShowGameRatingPromptOrAd(CustomerTask completedTask, bool canAskForRatingAtOnce)
    {
        bool canShowAd = AdController?.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, !completedTask.RequiresOnlyOwnedItems)
            ?? false;
        bool isSweeperTask = completedTask.BoardTaskType == BoardTaskType.Sweeper;
        await Async.Delay(canShowAd && !isSweeperTask ? DelayBeforeAdSeconds : DelayBeforeGameRatingPopupSeconds, boardDestroyed);
        OpenGameRatingPopupIfDue(skipsAdCheck: canAskForRatingAtOnce && !canShowAd);
        if (canShowAd)
        {
            AdController?.TryShowInterstitial(
                completedTask.BoardTaskType == BoardTaskType.Short
                    ? AnalyticsEvents.AnalyticsReasonPrefix.ShortTask
                    : AnalyticsEvents.AnalyticsReasonPrefix.Board
            );
            // Starts the next tutorial step only after the next frame, in which the ad opens. During a tutorial step, no ad may open.
            await Async.WaitForNextFrame(boardDestroyed);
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
        if (canAsk && GameComponent.SceneState != BoardSceneController.State.TUTORIAL && !board.IsEventBoard)
            GameRatingHandler.Current?.OpenRatingPopupIfDue(waitsForOtherPopups);
    }
}
