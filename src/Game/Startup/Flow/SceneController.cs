/*
 * Holds the state of the board scene and publishes the controller through Instance from creation
 * to destruction. Canvas events change the state, and both handlers go through SetState, which
 * also logs it.
 */
namespace RibbonRoom;

/// <summary>A board scene's game state, and the way to its services.</summary>
public sealed partial class SceneController : BaseSubscriber
{
    /// <summary>Decides which tick the components receive.</summary>
    public enum State
    {
        NON_INITIALIZED,
        GAMEPLAY_ACTIVE,
        GAMEPLAY_PAUSED,
        TUTORIAL,
    }

    /// <summary>None in the splash scenes.</summary>
    public static SceneController? Instance { get; private set; }

    public State GameStatus { get; private set; } = State.GAMEPLAY_ACTIVE;

    public override void OnEvent(CanvasEvent.GameplayStatusUpdate e) =>
        SetState(e.EnableGameplay ? State.GAMEPLAY_ACTIVE : State.GAMEPLAY_PAUSED);

    /// <summary>
    /// PreserveState wins over IsTutorialActive: the current state is set again, so a paused game
    /// stays paused when a tutorial screen closes.
    /// </summary>
    public override void OnEvent(CanvasEvent.TutorialScreenStatusChange e) =>
        SetState(
            e.PreserveState ? GameStatus
            : e.IsTutorialActive ? State.TUTORIAL
            : State.GAMEPLAY_ACTIVE
        );

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        MasterController.Instance?.CommonFactoryService.CheckNull();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // If a newer controller has already taken over Instance, destroying this one must not
        // clear it.
        if (Instance == this)
            Instance = null;
    }

    private void SetState(State state)
    {
        GameStatus = state;
        LogManager.Log("Game State: " + state);
    }
}
