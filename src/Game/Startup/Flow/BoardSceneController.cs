/*
 * Keeps the current state of the board scene and publishes the controller through a static
 * Instance. Screen and tutorial events pick the next state, and SetState stores and logs it.
 * Instance is set in OnCreate and cleared in OnDestroy, so callers from outside the scene must
 * expect null.
 */
namespace RibbonRoom;

/// <summary>The game state of a board scene, and access to its services.</summary>
public sealed partial class BoardSceneController : GameComponent
{
    public enum State
    {
        NON_INITIALIZED,
        GAMEPLAY_ACTIVE,
        GAMEPLAY_PAUSED,
        TUTORIAL,
    }

    private static readonly PerGame<BoardSceneController?> CurrentInstance = new(static () => null);

    /// <summary>The controller of the current board scene. Null in the splash scenes.</summary>
    public static BoardSceneController? Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    /// <summary>
    /// Starts as GAMEPLAY_ACTIVE, not NON_INITIALIZED, so the state alone doesn't tell whether the
    /// board is ready.
    /// </summary>
    public State CurrentState { get; private set; } = State.GAMEPLAY_ACTIVE;

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e) =>
        SetState(e.IsInteractive ? State.GAMEPLAY_ACTIVE : State.GAMEPLAY_PAUSED);

    public override void OnEvent(ScreenEvents.TutorialStepStartedOrEnded e)
    {
        // If the step was in a popup, the popup may stay open.
        var stateWithoutTutorial = PopupManager.IsAnyPopupActive() ? State.GAMEPLAY_PAUSED : State.GAMEPLAY_ACTIVE;
        // An active tutorial wins over popups. When a step ends with a popup still open, the
        // result is GAMEPLAY_PAUSED; without a popup it is GAMEPLAY_ACTIVE.
        var newState = e.IsTutorialActive ? State.TUTORIAL : stateWithoutTutorial;
        // Setting CurrentState again keeps the value but still writes the log line.
        SetState(e.LeavesBoardSceneStateUnchanged ? CurrentState : newState);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        GameRoot.Instance?.CrossSceneViewPool.RemoveDestroyedObjectsFromPool();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // If another controller has registered itself in the meantime, destroying this one must
        // not clear that newer reference.
        if (Instance == this)
            Instance = null;
    }

    private void SetState(State state)
    {
        CurrentState = state;
        LogManager.Log("Game State: " + state);
    }

    protected override void UpdateWhilePlaying() => SaveLastPlayedTimeOfBoard();

    protected override void UpdateWhilePaused() => SaveLastPlayedTimeOfBoard();

    protected override void UpdateDuringTutorial() => SaveLastPlayedTimeOfBoard();

    private void SaveLastPlayedTimeOfBoard()
    {
        if (BoardController is { BoardData: not null } board)
            GameRoot.Instance.SaveStore.SaveLastPlayedTimeOfBoard(board);
    }
}
