/*
 * Opens the wheel popup directly or queues it for later. Both paths pass IsValidDailyJackpot as
 * their condition and build the popup through PopupFactory, which hands the current offer to the
 * wheel.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowDailyJackpotClick(bool isUserClick) =>
        ShowNow(PopupType.DailyJackpot, () => Factory.ShowDailyJackpotPopup(isUserClick), IsValidDailyJackpot);

    /// <summary>The next spin, which follows the prize of the last one.</summary>
    public static void EnqueueDailyJackpot()
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestForceTriggered(
            PopupType.DailyJackpot,
            () => Factory.ShowDailyJackpotPopup(false),
            IsValidDailyJackpot
        );
        (request.PriorityData, request.AvailableOnGameScenes) = (new(PriorityLayer.DailyJackpot, default), PopupRequestHelper.OnlyMeta);
        request.ComesByItself = false;
        Enqueue(request);
    }

    /// <summary>
    /// Without a handler the offer is null too, so the wheel stays closed.
    /// </summary>
    private static bool IsValidDailyJackpot() => !IsGameplayActive && DailyJackpotHandler.Current?.GetOffer() != null;
}

public sealed partial class PopupFactory
{
    public void ShowDailyJackpotPopup(bool iconClicked)
    {
        // The offer is read afresh, since a queued request may run after it has gone.
        if (DailyJackpotHandler.Current?.GetOffer() is not { } offer)
            return;
        var wheel = Show<DailyJackpot>(iconClicked, popup => popup.Initialize(offer));
        // Only an icon click moves the lesson on from the icon to the stop button.
        if (wheel == null || !iconClicked || !Lessons.IsPending(TutorialIndex.PrizeWheelStop))
            return;
        Lessons.Finish(TutorialIndex.PrizeWheelIcon);
        Lessons.Start(TutorialIndex.PrizeWheelStop, [wheel]);
    }
}
