namespace RibbonRoom;

/// <summary>What a player has of a season pass or an album begins with its turn as she was told of it.</summary>
public abstract class SeasonTurnEntity
{
    public int ID;
    public long StartUnix;
    public long EndUnix;

    [JsonProperty("AddressableLabel")]
    public string? ContentLabel;

    /// <summary>She has joined, and its goodbye is still to come.</summary>
    public abstract bool IsEndPopupPending();

    /// <summary>One that the calendar has moved since it was over goes on in its new days.</summary>
    public void SetDatesAndContent(long start, long end, string contentLabel)
    {
        if (StartUnix != start || EndUnix == 0)
        {
            StartUnix = start;
            EndUnix = end;
            ContentLabel = contentLabel;
        }
    }
}
