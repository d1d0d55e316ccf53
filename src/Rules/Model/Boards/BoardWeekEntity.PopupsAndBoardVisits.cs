namespace RibbonRoom;

// Which of the event's popups the player has seen, and how often the player has opened the board.
public partial class BoardWeekEntity
{
    /// <summary>True if the event has ended and the player has not seen its end popup. False for players who never saw the event.</summary>
    public bool ShouldShowEndPopup()
    {
        if (IsFinishPopupShown)
            return false;
        var hasEnded = IsEventFinished || HasEndTimePassed();
        return hasEnded && (IsInitialized || HasSeenTeaserPopup() || HasSeenStartPopup());
    }

    public void MarkEndPopupAsShown()
    {
        IsFinishPopupShown = true;
        SavePlayerData();
    }

    public bool HasSeenTeaserPopup() => EventDayInfo?.Exists(day => day.TeaserPopupShown) == true;

    public bool HasSeenStartPopup() => EventDayInfo?.Exists(day => day.StartPopupShown) == true;

    public BoardWeekDayEntity GetOrAddDayEntityOfToday()
    {
        var today = DateUtils.GetUtcDateText(DateUtils.GetCurrentUnixMilliseconds());
        EventDayInfo ??= [];
        var dayInfo = EventDayInfo.Find(entry => entry.Day == today);
        if (dayInfo == null)
        {
            dayInfo = new() { Day = today };
            EventDayInfo.Add(dayInfo);
        }
        return dayInfo;
    }

    public void CountBoardVisit() => GetOrAddDayEntityOfToday().EnterCount++;

    public int GetBoardVisitCount() => EventDayInfo?.Sum(day => day.EnterCount) ?? 0;
}
