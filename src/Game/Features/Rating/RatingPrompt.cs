namespace RibbonRoom;

/// <summary>The player is asked at the board, between two customers.</summary>
internal static class RatingPrompt
{
    public const float Delay = 0.7f;

    // A lesson may have begun since the last customer was served, and not every lesson stops the game.
    private static bool IsNow =>
        !CurrentGame.IsHomeChosen
        && !CurrentGame.IsEventScreen
        && BaseSubscriber.GameState == SceneController.State.GAMEPLAY_ACTIVE
        && !PopupManager.IsAnyPopupActive()
        && TutorialController.Instance is { IsHolding: false } lessons
        && !lessons.IsActiveTutorialExists();

    public static async Task Ask<T>(Action<T> initialize, float delay = Delay)
        where T : BasePopup
    {
        await Async.Delay(delay, PopupManager.Service.Life);
        // A customer who was served meanwhile pays first.
        while (MasterController.Instance?.IsAnimating() == true)
            await Async.Delay(0.2f, PopupManager.Service.Life);
        if (IsNow)
            PopupManager.Open(initialize, byItself: true);
    }
}
