namespace RibbonRoom;

/// <summary>
/// The state of the running game, as far as rules need it. The game fills it, and tests of rules fill only what they need. All members can
/// be used before startup has finished.
/// </summary>
internal static class CurrentGame
{
    private static readonly PerGame<RunningGameState> GameState = new(static () => new());

    private static RunningGameState State => GameState.Value;

    /// <summary>The player's save. Null only while the game starts: every screen after the splash screen can use it.</summary>
    public static PlayerSave? Player
    {
        get => State.Player;
        set => State.Player = value;
    }

    /// <summary>
    /// Changes the player's save completely or not at all: if a step of the change throws, the save is restored, and the exception reaches
    /// the caller. The change must not wait for anything.
    /// </summary>
    public static T ChangeSaveOrRestore<T>(Func<T> change) => Player is { } player ? SaveChanges.ChangeOrRestore(player, change) : change();

    /// <inheritdoc cref="ChangeSaveOrRestore{T}"/>
    public static void ChangeSaveOrRestore(Action change) =>
        ChangeSaveOrRestore(() =>
        {
            change();
            return true;
        });

    public static int PlayerLevel => Player?.User.Level ?? 1;

    /// <summary>The built-in content of the main board: its items, characters and rewards.</summary>
    public static BoardData MainBoardData => BoardDataLoader.LoadMainBoard();

    /// <summary>The features that run, by the interfaces that rules know. Null until the game creates its services.</summary>
    public static IRunningFeatures? RunningFeatures
    {
        get => State.RunningFeatures;
        set => State.RunningFeatures = value;
    }

    /// <summary>The version of each item chain that the player has. Without chains until the remote configs are in use.</summary>
    public static ItemChainManager ItemChains
    {
        get => State.ItemChains;
        set => State.ItemChains = value;
    }

    /// <summary>The tasks that the game generates for the player. Null until the remote configs are in use.</summary>
    public static GeneratedTaskHandler? GeneratedTasks
    {
        get => State.GeneratedTasks;
        set => State.GeneratedTasks = value;
    }

    /// <summary>Lets the player spend more energy on a tap to get a better item.</summary>
    public static EnergyMultiplierHandler EnergyMultiplier => State.EnergyMultiplier;

    /// <summary>The current season. It belongs to the season pass, and is null while this feature is not running.</summary>
    public static Season? Season => RunningFeatures?.GetHandler<ISeasonOwner>()?.CurrentSeason;

    /// <summary>The active balance values; until the remote configuration is activated, the built-in ones.</summary>
    public static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    /// <summary>True if the fetched configs are in use, and the player's progress has been adapted to them.</summary>
    public static bool IsRemoteConfigActivated
    {
        get => State.IsRemoteConfigActivated;
        set => State.IsRemoteConfigActivated = value;
    }

    /// <summary>What the player sees and does.</summary>
    public static IPlayerView? View
    {
        get => State.View;
        set => State.View = value;
    }

    /// <summary>
    /// The content of the loaded board; the main board's if no board is loaded. Only for pictures, texts and counters that the player sees:
    /// rules about items get their board from the caller.
    /// </summary>
    public static BoardData ShownBoardData => View?.Board?.BoardData ?? MainBoardData;

    /// <summary>True while the home screen is shown, and already from the tap on the button that leads there.</summary>
    public static bool IsHomeScreenSelected => View?.Screen is null or ScreenType.Meta;

    public static bool IsEventBoardScreenSelected => View?.Screen == ScreenType.BoardEventGameplay;

    /// <summary>
    /// True if the player's XP must still be adapted to new balance values. This happens at the next switch between home screen and board.
    /// </summary>
    public static bool IsXpCorrectionPending
    {
        get => State.IsXpCorrectionPending;
        set => State.IsXpCorrectionPending = value;
    }

    /// <summary>Queues the player's save for writing to the disk. Called by <see cref="EventRaiser.RequestPlayerDataSave"/>.</summary>
    public static Action? SavePlayer
    {
        get => State.SavePlayer;
        set => State.SavePlayer = value;
    }

    private sealed class RunningGameState
    {
        public PlayerSave? Player;
        public IRunningFeatures? RunningFeatures;
        public ItemChainManager ItemChains = new();
        public GeneratedTaskHandler? GeneratedTasks;
        public readonly EnergyMultiplierHandler EnergyMultiplier = new();
        public IPlayerView? View;
        public Action? SavePlayer;
        public bool IsRemoteConfigActivated,
            IsXpCorrectionPending;
    }
}
