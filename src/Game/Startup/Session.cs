namespace RibbonRoom;

/// <summary>
/// The state of one play session, whichever save is used: limits, counters, notices and reports that are due only once, and testers' input.
/// It is never saved, but it is kept when the game restarts in the same window.
/// </summary>
public sealed class Session
{
    public double DurationMilliseconds;
    public int ShortTaskCount;
    public int BubblePinUseCount;
    public int BubblePinInterstitialCount;
    public int InterstitialCount;
    public int PauseCount;
    public bool AreStartupStepsReported,
        IsFirstBoardReported,
        IsPreviousSessionReported,
        IsShopVisitCounted;

    /// <summary>0 if no ad was shown yet.</summary>
    public long LastAdShownAt;

    /// <summary>True if the player must still be warned that the save was damaged, or that a newer version has written it.</summary>
    public bool IsRecoveredSaveWarningDue = Store.WasRestoredFromPreviousFile,
        IsNewerSaveWarningDue;

    /// <summary>
    /// The player is warned when closing the window if the game can't be saved. This is the number of the write attempt before the last
    /// warning, so that the same failure causes only one warning.
    /// </summary>
    public int WriteAttemptAtSaveWarning = -1;

    /// <summary>Copies of the save from which no board could be built.</summary>
    public readonly List<string> UnplayableSaveCopies = [];

    public readonly AutoPopupRules AutoPopupRules = new();

    /// <summary>How often the game has looked for the next popup.</summary>
    public int PopupSearchCount;

    public readonly Dictionary<Type, DateTime> LastShownTimesByPopup = [];

    public readonly DebugOptions DebugOptions = new();
}
