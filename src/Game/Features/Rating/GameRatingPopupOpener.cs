namespace RibbonRoom;

/// <summary>Opens rating popups on the board, when nothing else is going on.</summary>
internal static class GameRatingPopupOpener
{
    private const float PopupDelaySeconds = 0.7f,
        IdleSecondsBeforePopup = 1.5f;

    // Also checks for an active tutorial, because not every tutorial blocks the input.
    private static bool CanOpenPopupNow =>
        !CurrentGame.IsHomeScreenSelected
        && !CurrentGame.IsEventBoardScreenSelected
        && GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && !PopupManager.IsAnyPopupActive()
        && !Tutorials.IsInputBlocked
        && Tutorials.ActiveStep == null;

    /// <summary>True if the player has not touched anything for a moment, and no customer can be served.</summary>
    private static bool IsPlayerIdle =>
        GameRoot.Instance?.PointerPressTracker.IsIdleForSeconds(IdleSecondsBeforePopup) == true
        && CurrentGame.TaskStrip?.Row.TaskCards.Exists(card => card.AreGoalsSatisfied) != true;

    /// <summary>If the player is busy, the popup does not open. It is requested again after the next task.</summary>
    /// <param name="isReplyToPlayer">True if the player has just answered a question, and expects the popup at once.</param>
    public static async Task OpenPopupWhenIdle<T>(Action<T> initialize, bool isReplyToPlayer = false)
        where T : BasePopup
    {
        await Async.Delay(isReplyToPlayer ? 0 : PopupDelaySeconds, PopupManager.PopupStack.DestroyToken);
        // The player may have completed another task during the delay. The popup opens only after the rewards of that task have landed.
        while (GameRoot.Instance?.RewardFlights.AreRewardsFlying == true)
            await Async.Delay(0.2f, PopupManager.PopupStack.DestroyToken);
        if (CanOpenPopupNow && (isReplyToPlayer || IsPlayerIdle))
            PopupManager.Open(initialize, isAutomatic: true);
    }
}
