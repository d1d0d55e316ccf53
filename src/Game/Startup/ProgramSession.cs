namespace RibbonRoom;

/// <summary>
/// The values of one program session that are only kept in memory. They are never saved, but survive a restart of the game in the same
/// window.
/// </summary>
public sealed class ProgramSession
{
    public double DurationMilliseconds;
    public long DurationSeconds => (long)DurationMilliseconds / 1000;
    public int FailedStartCount;
    public int PoppedBubbleCount;
    public int ShownInterstitialCount;
    public int InterstitialCountForSessionCap;
    public int PauseCount;
    public bool AreStartupStepsReported,
        AreInitialBoardItemsReported,
        IsPreviousSessionReported;

    /// <summary>The time at which the last ad was shown, or 0 if there was none.</summary>
    public long LastAdShownAt;

    /// <summary>True if the player must still be warned that the save was damaged, or that a newer version has written it.</summary>
    public bool ShouldWarnAboutRecoveredSave = KeyValueStore.WasFileDamagedAtGameStart,
        ShouldWarnAboutSaveOfNewerVersion;

    /// <summary>
    /// The value of <see cref="KeyValueStore.FlushCount"/> when the player was last warned that the save can't be written, or -1.
    /// </summary>
    public int FlushCountAtLastSaveWarning = -1;

    /// <summary>Copies of the save that the game has already tried to load, but from which no board could be built.</summary>
    public readonly List<string> UnplayableSaveCopies = [];

    /// <summary>The values that another player must not take over.</summary>
    public PlayerSession PlayerSession { get; private set; } = new();

    /// <summary>True if the game will load another player's save when it restarts.</summary>
    public bool IsOtherPlayerNext;

    public int AutoPopupCheckCount;

    public readonly DebugOptions DebugOptions = new();

    /// <summary>The server inside the game. Null until it is used.</summary>
    public LocalBackend? LocalBackend;

    /// <summary>See <see cref="BackendClient.IsAccountDeleted"/>.</summary>
    public bool IsAccountDeleted;

    /// <summary>Call this only after the previous game has closed, because its player still uses the old values.</summary>
    public void StartPlayerSessionOfNextPlayer()
    {
        if (IsOtherPlayerNext)
            PlayerSession = new();
        IsOtherPlayerNext = false;
    }
}
