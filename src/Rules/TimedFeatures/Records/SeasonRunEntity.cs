namespace RibbonRoom;

/// <summary>
/// The saved data of one season of the season pass or a card album. The dates are those that were announced to the player.
/// </summary>
public abstract class SeasonRunEntity
{
    public int ID;

    [SavedTime(SavedTimeKind.Date)]
    public long StartUnix;

    [SavedTime(SavedTimeKind.Date)]
    public long EndUnix;

    [JsonProperty("AddressableLabel")]
    public string? ContentLabel;

    /// <summary>Returns true if the player has joined the season and its end popup was not shown yet.</summary>
    public abstract bool IsEndPopupPending();

    /// <summary>Sets the dates and the content. If the calendar has moved the season, it continues on the new dates.</summary>
    public void SetDatesAndContentLabel(long startMs, long endMs, string contentLabel)
    {
        if (StartUnix != startMs || EndUnix == 0)
        {
            StartUnix = startMs;
            EndUnix = endMs;
            ContentLabel = contentLabel;
        }
    }
}
