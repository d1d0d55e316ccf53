namespace RibbonRoom;

/// <summary>The calendar's full-screen shows. Each ends when the player has tapped it away.</summary>
public static class CalendarRewardsShowOpener
{
    private const int ChestSkinCount = 3;

    private static DailyCalendarHandler CalendarHandler => CurrentGame.Features!.DailyCalendarHandler;

    /// <summary>A day's gift, which may be doubled.</summary>
    public static Task ShowDayRewards(
        GrantedRewards grantedRewards,
        ReportEvents.CalendarRewardClaimed report,
        CancellationToken cancellationToken
    )
    {
        var showClosed = grantedRewards.ShowAndQueueForFlight(new(), cancellationToken);
        var canDoubleReward = report.IsAdClipAvailable && AdController.Instance?.IsRewardedAdReady() == true;
        var show = PopupManager.FindActivePopup<RewardsShowPopup>();
        if (canDoubleReward && show != null)
        {
            var button = Views.Create<DoubleCalendarRewardButton>(nameof(DoubleCalendarRewardButton), show.Node);
            button.Initialize(grantedRewards, report);
            show.ExtraForegroundNode = button.Node;
        }
        return showClosed;
    }

    /// <summary>The seventh day. It is checked in and paid at the tap that opens the box.</summary>
    public static Task ShowGiftBox(DailyRewardData day, CancellationToken cancellationToken) =>
        OpenRewardsShow(new(() => CalendarHandler.ClaimSeventhDay(day)) { ChestFigureName = "gift-box" }, cancellationToken);

    /// <summary>A chest of the track. It is drawn and paid at the tap that opens it.</summary>
    public static Task ShowChest(int chestIndex, CancellationToken cancellationToken) =>
        OpenRewardsShow(
            new(() => CalendarHandler.ClaimChest(chestIndex))
            {
                ChestFigureName = "calendar-chest",
                ChestFigureSkin = GetChestSkin(chestIndex),
            },
            cancellationToken
        );

    /// <summary>Each chest of the track has a look of its own.</summary>
    public static string GetChestSkin(int chestIndex) => $"calendar-{chestIndex % ChestSkinCount}";

    private static Task OpenRewardsShow(CalendarChestShowOptions options, CancellationToken cancellationToken)
    {
        RewardsShowOpener.OpenRewardsShow([], options, () => { });
        return Async.WaitUntil(() => !PopupManager.IsPopupActive<RewardsShowPopup>(), cancellationToken);
    }
}
