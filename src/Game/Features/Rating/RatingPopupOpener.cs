namespace RibbonRoom;

/// <summary>The player is asked at the board, between two customers.</summary>
internal static class RatingPopupOpener
{
    public const float DelaySeconds = 0.7f;

    // A lesson may have begun since the last customer was served, and not every lesson stops the game.
    private static bool CanOpenNow =>
        !CurrentGame.IsHomeScreenSelected
        && !CurrentGame.IsEventBoardScreenSelected
        && GameComponent.SceneState == SceneController.State.GAMEPLAY_ACTIVE
        && !PopupManager.IsAnyPopupActive()
        && TutorialController.Instance is { IsInputBlocked: false } lessons
        && !lessons.HasActiveStep();

    public static async Task OpenWhenIdle<T>(Action<T> initialize, float delaySeconds = DelaySeconds)
        where T : BasePopup
    {
        await Async.Delay(delaySeconds, PopupManager.PopupService.DestroyToken);
        // A customer who was served meanwhile pays first.
        while (MasterController.Instance?.AreRewardsFlying() == true)
            await Async.Delay(0.2f, PopupManager.PopupService.DestroyToken);
        if (CanOpenNow)
            PopupManager.Open(initialize, isAutomatic: true);
    }
}
