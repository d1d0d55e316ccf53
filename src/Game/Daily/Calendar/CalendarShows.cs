namespace RibbonRoom;

/// <summary>The calendar's full-screen shows. Each ends when the player has tapped it away.</summary>
public static class CalendarShows
{
    private const int ChestSkins = 3;

    private static DailyCalendarHandler Calendar => CurrentGame.Features!.DailyCalendarHandler;

    /// <summary>A day's gift, which may be doubled.</summary>
    public static Task ShowDay(GrantedRewards payment, ReportEvent.CalendarRewardClaimed report, CancellationToken life)
    {
        var closed = payment.ShowAndKeep(new(), life);
        if (
            report.RewardedAvailable
            && AdController.Instance?.IsRewardedAdReady() == true
            && PopupManager.GetActivePopup<RewardsShowAreaPopup>() is { } show
        )
        {
            var button = Views.Create<CalendarDoubleButton>(nameof(CalendarDoubleButton), show.Node);
            button.Initialize(payment, report);
            show.Extra = button.Node;
        }
        return closed;
    }

    /// <summary>The seventh day. It is checked in and paid at the tap that opens the box.</summary>
    public static Task ShowGiftBox(DailyRewardData day, CancellationToken life) =>
        Show(new(() => Calendar.ClaimGiftBox(day)) { Figure = "gift-box" }, life);

    /// <summary>A chest of the track. It is drawn and paid at the tap that opens it.</summary>
    public static Task ShowChest(int index, CancellationToken life) =>
        Show(new(() => Calendar.ClaimChest(index)) { Figure = "calendar-chest", Skin = SkinOf(index) }, life);

    /// <summary>Each chest of the track has a look of its own.</summary>
    public static string SkinOf(int index) => $"calendar-{index % ChestSkins}";

    private static Task Show(CalendarChestShowOptions look, CancellationToken life)
    {
        RewardsShowAreaRaiser.Raise([], look, () => { });
        return Async.Until(() => !PopupManager.IsPopupActive<RewardsShowAreaPopup>(), life);
    }
}
