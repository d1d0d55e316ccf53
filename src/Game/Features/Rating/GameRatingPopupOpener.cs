namespace RibbonRoom;

/// <summary>Opens rating popups on the board, when the player takes a break and nothing else is going on.</summary>
internal sealed class GameRatingPopupOpener
{
    private const float MinDelaySeconds = 0.7f,
        IdleSecondsBeforePopup = 2.5f,
        SecondsBetweenChecks = 0.2f,
        MaxWaitSeconds = 30;

    private int _requestCount;

    // Also checks for an active tutorial, because not every tutorial blocks the input.
    private static bool CanOpenPopupNow =>
        ScreenIdleCheck.IsGameIdle
        && !CurrentGame.IsHomeScreenSelected
        && !CurrentGame.IsEventBoardScreenSelected
        && GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && Tutorials.ActiveStep == null;

    /// <summary>True if the player has not done anything for a moment, and no customer is being served or can be served.</summary>
    private static bool IsPlayerIdle =>
        ScreenIdleCheck.IsPlayerIdleForSeconds(IdleSecondsBeforePopup)
        && CurrentGame.TaskStrip?.Row.IsAnyCustomerReady != true
        && !ScreenIdleCheck.IsBoardBusy;

    /// <summary>
    /// Opens the popup in the player's next break. If there is none for half a minute, the popup does not open, and is requested again after
    /// the next task. A new request replaces the one that is still waiting.
    /// </summary>
    /// <param name="isStillDue">Returns false if the player has answered meanwhile.</param>
    /// <param name="isReplyToPlayer">True if the player has just answered a question, and expects the popup at once.</param>
    public async Task OpenPopupWhenIdle<T>(Func<bool> isStillDue, Action<T> initialize, bool isReplyToPlayer = false)
        where T : BasePopup
    {
        _requestCount++;
        int requestNumber = _requestCount;
        double latestOpeningTime = Time.GameSeconds + MaxWaitSeconds;
        await Async.Delay(isReplyToPlayer ? 0 : MinDelaySeconds, PopupManager.PopupStack.DestroyToken);
        while (requestNumber == _requestCount && Time.GameSeconds < latestOpeningTime && isStillDue())
        {
            if (CanOpenPopupNow && (isReplyToPlayer || IsPlayerIdle))
            {
                PopupManager.Open(initialize, isAutomatic: true);
                return;
            }
            await Async.Delay(SecondsBetweenChecks, PopupManager.PopupStack.DestroyToken);
        }
    }
}
