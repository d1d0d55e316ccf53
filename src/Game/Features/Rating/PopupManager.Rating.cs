namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    private const float RatingDelay = 0.7f;

    // A lesson may have begun since the last customer was served, and not every lesson stops the game.
    private static bool CanAskForRating =>
        CurrentScreen == ScreenType.Gameplay
        && BaseSubscriber.GameState == SceneController.State.GAMEPLAY_ACTIVE
        && !IsAnyPopupActive()
        && TutorialController.Instance is { IsHolding: false } lessons
        && !lessons.IsActiveTutorialExists();

    public static void ShowRateUsPopup(int tasks, bool isQueued)
    {
        if (isQueued)
            OpenLater(Open);
        else
            ShowNow(Open, () => CanAskForRating);

        void Open() => OpenForRating<RateUsPopup>(RatingDelay, popup => popup.Initialize(tasks)).Forget();
    }

    /// <param name="tasks">The number of tasks done.</param>
    /// <param name="isAtOnce">The player has just said that she likes the game.</param>
    public static void ShowReviewPopup(int tasks, bool isAtOnce) =>
        ShowNow(() => OpenForRating<ReviewPopup>(isAtOnce ? 0 : RatingDelay, popup => popup.Initialize(tasks)).Forget());

    private static async Task OpenForRating<T>(float delay, Action<T> initialize)
        where T : BasePopup
    {
        await Async.Delay(delay, Service.Life);
        // A customer who was served meanwhile pays first.
        while (MasterController.Instance?.IsAnimating() == true)
            await Async.Delay(0.2f, Service.Life);
        if (CanAskForRating)
            Factory.Show(isUserClick: false, initialize);
    }
}
