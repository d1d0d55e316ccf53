namespace RibbonRoom;

/// <summary>The latest days that the player has already played, so that they don't start again after the clock was set back.</summary>
public class PlayedDaysEntity
{
    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long Midnight;

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long CheckInSecond;

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long TimedTask;
}
