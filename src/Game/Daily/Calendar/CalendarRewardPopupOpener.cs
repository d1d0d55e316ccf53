namespace RibbonRoom;

/// <summary>Opens the popups with the calendar's rewards. Each returned task completes when the popup is closed.</summary>
public static class CalendarRewardPopupOpener
{
    private const int ChestSkinCount = 3;

    private static DailyCalendar Calendar => CurrentGame.Features!.DailyCalendar;

    /// <summary>Shows a day's gift. The player can watch an ad to double it.</summary>
    public static Task ShowDayRewards(
        GrantedRewards grantedRewards,
        AnalyticsEvents.CalendarRewardClaimed report,
        CancellationToken cancellationToken
    )
    {
        var popupClosedTask = grantedRewards.ShowAndQueueForFlight(new(), cancellationToken);
        var openedPopup = PopupManager.FindActivePopup<RewardPresentationPopup>();
        var canDoubleReward = report.CanBeDoubledByAdClip && AdController.Instance?.IsRewardedAdReady() == true;
        if (canDoubleReward && openedPopup != null)
            AddDoubleRewardButton(openedPopup, grantedRewards, report);
        return popupClosedTask;
    }

    private static void AddDoubleRewardButton(
        RewardPresentationPopup popup,
        GrantedRewards grantedRewards,
        AnalyticsEvents.CalendarRewardClaimed report
    )
    {
        var button = ViewFactory.Create<DoubleCalendarRewardButton>(nameof(DoubleCalendarRewardButton), popup.Node);
        button.Initialize(grantedRewards, report);
        popup.NodeInFrontOfRewards = button.Node;
    }

    /// <summary>
    /// Shows the gift of the seventh day. The day is checked in and its rewards are granted when the player taps the box.
    /// </summary>
    public static Task ShowGiftBoxUntilClaimed(DailyRewardData day, CancellationToken cancellationToken) =>
        OpenRewardPresentation(new(() => Calendar.ClaimSeventhDayRewards(day)) { ChestArtName = "gift-box" }, cancellationToken);

    /// <summary>Shows a chest, whose contents are picked and granted when the player taps it.</summary>
    public static Task ShowChestUntilClaimed(int chestIndex, CancellationToken cancellationToken) =>
        OpenRewardPresentation(
            new(() => Calendar.ClaimChest(chestIndex)) { ChestArtName = "calendar-chest", ChestSkinName = GetChestSkin(chestIndex) },
            cancellationToken
        );

    /// <summary>Returns the chest's skin. Neighboring chests look different.</summary>
    public static string GetChestSkin(int chestIndex) => $"calendar-{chestIndex % ChestSkinCount}";

    private static Task OpenRewardPresentation(CalendarChestPresentationOptions options, CancellationToken cancellationToken)
    {
        RewardPresentationOpener.OpenRewardPresentation([], options, () => { });
        return Async.WaitUntil(() => !PopupManager.IsPopupActive<RewardPresentationPopup>(), cancellationToken);
    }
}
