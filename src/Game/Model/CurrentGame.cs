namespace RibbonRoom;

/// <summary>
/// Gives the classes for saves and item definitions access to the running game. All members can be used before startup has finished.
/// </summary>
internal static class CurrentGame
{
    private static ItemChainManager? _emptyItemChainManager;

    public static PlayerSave? Player => GameRoot.Instance?.PlayerSave;

    public static ProgramSession ProgramSession => RestartTransition.ProgramSession;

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

    public static SoundController? SoundController => GameRoot.Instance?.SoundController;

    public static CurrencyCounters? CurrencyCounters => GameRoot.Instance?.CurrencyCounters;

    public static BoardData MainBoardData => GameRoot.Instance?.MainBoardData ?? BoardDataLoader.LoadMainBoard();

    public static FeatureManager? Features => GameRoot.Instance?.FeatureManager;

    public static ItemChainManager ItemChains => Features?.ItemChainManager ?? (_emptyItemChainManager ??= new ItemChainManager());

    /// <summary>The current season, set only by <see cref="SeasonPassHandler"/>.</summary>
    public static Season? Season { get; set; }

    public static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    /// <summary>The board of the loaded scene, or null on the splash screens.</summary>
    public static BoardController? ShownBoard => BoardSceneController.Instance?.BoardController;

    public static BoardData ShownBoardData => ShownBoard?.BoardData ?? MainBoardData;

    /// <summary>True if the player sees the board, and not the home screen.</summary>
    public static bool IsBoardShown => BoardSceneController.Instance?.CameraController?.IsBoardCameraActive() == true;

    /// <summary>True while the home screen is shown, and already from the tap on the button that leads there.</summary>
    public static bool IsHomeScreenSelected => BoardSceneController.Instance?.ScreenNavigator?.CurrentScreen is null or ScreenType.Meta;

    public static HomeUIController? HomeUI => BoardSceneController.Instance?.HomeScreenService?.HomeUIController;

    public static bool IsEventBoardScreenSelected =>
        BoardSceneController.Instance?.ScreenNavigator?.CurrentScreen == ScreenType.BoardEventGameplay;
}
