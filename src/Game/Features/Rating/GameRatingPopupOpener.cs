namespace RibbonRoom;

/// <summary>Opens rating popups on the board, when nothing else is going on.</summary>
internal static class GameRatingPopupOpener
{
    public const float PopupDelaySeconds = 0.7f;

    // Also checks for an active tutorial, because not every tutorial blocks the input.
    private static bool CanOpenPopupNow =>
        !CurrentGame.IsHomeScreenSelected
        && !CurrentGame.IsEventBoardScreenSelected
        && GameComponent.SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE
        && !PopupManager.IsAnyPopupActive()
        && TutorialController.Instance is { IsInputBlocked: false } tutorials
        && !tutorials.HasActiveStep();

    public static async Task OpenPopupWhenIdle<T>(Action<T> initialize, float delaySeconds = PopupDelaySeconds)
        where T : BasePopup
    {
        await Async.Delay(delaySeconds, PopupManager.PopupStack.DestroyToken);
        // The player may have completed another task during the delay. The popup opens only after the rewards of that task have landed.
        while (GameRoot.Instance?.AreRewardsFlying() == true)
            await Async.Delay(0.2f, PopupManager.PopupStack.DestroyToken);
        if (CanOpenPopupNow)
            PopupManager.Open(initialize, isAutomatic: true);
    }
}
