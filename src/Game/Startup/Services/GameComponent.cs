namespace RibbonRoom;

/// <summary>
/// The base class of all game components. A component is registered on the event bus until it is destroyed. It gets a tick in every frame,
/// and a tick for the current game state every 0.1 s. Overrides of <see cref="OnCreate"/> and <see cref="OnDestroy"/> must call the base
/// method.
/// </summary>
public abstract partial class GameComponent
    : Component,
        IEventReceiver<ScreenEvents.GameplayEnabledChanged>,
        IEventReceiver<ScreenEvents.TutorialScreenChanged>
{
    public const float SecondsPerTick = 0.1f;

    private float _secondsSinceTick;

    public static SceneController.State SceneState => SceneController.Instance?.CurrentState ?? SceneController.State.GAMEPLAY_ACTIVE;

    public static TutorialController TutorialController => TutorialController.Instance;

    public static TutorialStepConfig? ActiveTutorialStepConfig => TutorialController.ActiveStepConfig;

    public static TutorialStepId ActiveTutorialStepId => TutorialController.ActiveTutorialStepId;

    public bool IsSceneInTutorialState() => SceneState == SceneController.State.TUTORIAL;

    public bool IsTutorialActive() => IsSceneInTutorialState() || ActiveTutorialStepConfig != null;

    public virtual void OnEvent(ScreenEvents.GameplayEnabledChanged e) { }

    public virtual void OnEvent(ScreenEvents.TutorialScreenChanged e) { }

    protected virtual void UpdateWhilePlaying() { }

    protected virtual void UpdateDuringTutorial() { }

    protected virtual void UpdateWhilePaused() { }

    /// <summary>Called in every frame and every state, after the tick of the state.</summary>
    protected virtual void UpdateEveryFrame() { }

    protected override void OnCreate() => EventBus.Register(this);

    protected override void OnDestroy() => EventBus.Unregister(this);

    protected override void Update()
    {
        // Does not use the game time, because speeding up an animation must not speed up any countdown.
        _secondsSinceTick += Time.TimeScale * Time.RealDeltaSeconds;
        if (_secondsSinceTick > SecondsPerTick && SceneState != SceneController.State.NON_INITIALIZED)
        {
            _secondsSinceTick -= SecondsPerTick;
            if (SceneState == SceneController.State.GAMEPLAY_ACTIVE)
                UpdateWhilePlaying();
            else if (SceneState == SceneController.State.GAMEPLAY_PAUSED)
                UpdateWhilePaused();
            else
                UpdateDuringTutorial();
        }
        if (!IsDestroyed)
            UpdateEveryFrame();
    }
}
