namespace RibbonRoom;

/// <summary>
/// What holds for as long as the player sits at the game, whichever record she plays: limits, what is counted, told or reported once, and what a
/// tester has typed. It is never saved, and outlives a restart.
/// </summary>
public sealed class Session
{
    public double DurationMilliseconds;
    public int ShortTaskCount;
    public int BubblePinUseCount;
    public int BubblePinInterstitialCount;
    public int InterstitialCount;
    public int PauseCount;
    public bool IsStartReported,
        IsBoardReported,
        IsLastSessionReported,
        IsShopVisitCounted;

    /// <summary>0 until there was one.</summary>
    public long LastAdShownAt;

    /// <summary>She has yet to be told that her save was damaged, or that a newer version wrote it.</summary>
    public bool IsRecoveredSaveWarningDue = Store.WasRestoredFromPreviousFile,
        IsNewerSaveWarningDue;

    /// <summary>When the window last stayed open to warn her that her game cannot be written.</summary>
    public int FlushCountAtSaveWarning = -1;

    /// <summary>Copies of her record that no board could be built from.</summary>
    public readonly List<string> UnplayableSaveCopies = [];

    public readonly AutoPopupRules AutoPopupRules = new();

    /// <summary>How often the next popup was looked for.</summary>
    public int PopupRoundCount;

    /// <summary>When each class of popup last opened.</summary>
    public readonly Dictionary<Type, DateTime> LastShownTimesByPopup = [];

    public readonly DebugOptions DebugOptions = new();
}
