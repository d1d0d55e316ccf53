namespace RibbonRoom;

/// <summary>
/// The state of the running game, as far as rules need it. The game fills it, and tests of rules fill only what they need. All members can
/// be used before startup has finished.
/// </summary>
internal static class CurrentGame
{
    private static ItemChainManager? _emptyItemChainManager;

    /// <summary>The player's save. Null until it is loaded, and for a new player until the first board is built.</summary>
    public static PlayerSave? Player { get; set; }

    /// <summary>
    /// Changes the player's save completely or not at all: if a step of the change throws, the save is restored, and the exception reaches
    /// the caller. The change must not wait for anything.
    /// </summary>
    public static T ChangeSaveOrRestore<T>(Func<T> change)
    {
        if (Player is not { } player)
            return change();
        try
        {
            return SaveRestorePoint.ChangeOrRestore(player, change);
        }
        catch
        {
            EventBus<PlayerDataEvents.SaveRestoredAfterError>.Raise(new());
            // The change may have notified these views.
            Log.RunAndLogErrors(EventRaiser.RequestRewardsAreaUpdate);
            Log.RunAndLogErrors(() => CurrencyCounters?.ShowSavedAmounts());
            throw;
        }
    }

    /// <inheritdoc cref="ChangeSaveOrRestore{T}"/>
    public static void ChangeSaveOrRestore(Action change) =>
        ChangeSaveOrRestore(() =>
        {
            change();
            return true;
        });

    public static int PlayerLevel => Player?.User.Level ?? 1;

    public static BoardData? LoadedMainBoardData { get; set; }

    public static BoardData MainBoardData => LoadedMainBoardData ?? BoardDataLoader.LoadMainBoard();

    public static IRunningFeatures? RunningFeatures { get; set; }

    public static ItemChainManager ItemChains => RunningFeatures?.ItemChainManager ?? (_emptyItemChainManager ??= new ItemChainManager());

    public static RewardSpriteOverrides? RewardSpriteOverrides { get; set; }

    /// <summary>The current season. The season pass sets it when it starts or changes the season.</summary>
    public static Season? Season { get; set; }

    public static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    /// <summary>True if the fetched configs are in use, and the player's progress has been adapted to them.</summary>
    public static bool IsRemoteConfigActivated { get; set; }

    public static CurrencyCounters? CurrencyCounters { get; set; }

    /// <summary>What the player sees and does.</summary>
    public static IPlayerView? View { get; set; }

    public static BoardData ShownBoardData => View?.Board?.BoardData ?? MainBoardData;

    /// <summary>True while the home screen is shown, and already from the tap on the button that leads there.</summary>
    public static bool IsHomeScreenSelected => View?.Screen is null or ScreenType.Meta;

    public static bool IsEventBoardScreenSelected => View?.Screen == ScreenType.BoardEventGameplay;

    /// <summary>
    /// True if the player's XP must still be adapted to new balance values. This happens at the next switch between home screen and board.
    /// </summary>
    public static bool IsXpCorrectionPending { get; set; }

    /// <summary>Queues the player's save for writing to the disk.</summary>
    public static Action? SavePlayer { get; set; }

    /// <summary>Clears what belongs to one start of the game.</summary>
    public static void Clear()
    {
        Player = null;
        LoadedMainBoardData = null;
        RunningFeatures = null;
        RewardSpriteOverrides = null;
        CurrencyCounters = null;
        SavePlayer = null;
        IsXpCorrectionPending = false;
    }
}
