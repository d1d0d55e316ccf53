namespace RibbonRoom;

/// <summary>Opens the calendar automatically while the player can claim a gift or a chest.</summary>
public sealed class CalendarPopupHandler(DailyCalendar calendar) : IAutoPopupHandler
{
    public PopupRequest? GetDuePopupRequest() =>
        calendar is { IsAvailable: true, IsAnyRewardClaimable: true }
            ? PopupRequest.Create<CalendarPopup>(PopupPriority.Gift, popup => popup.Initialize())
            : null;
}
