namespace RibbonRoom;

/// <summary>
/// The base of every game component: it is on the event bus for its life, ticks every frame, and ticks by game state every 0.1 s.
/// A class that overrides <see cref="OnCreate"/> or <see cref="OnDestroy"/> calls the base version.
/// </summary>
public abstract partial class GameComponent
    : Component,
        IEventReceiver<CanvasEvents.GameplayEnabledChanged>,
        IEventReceiver<CanvasEvents.TutorialScreenChanged>
{
    public const float TickSeconds = 0.1f;

    private float _secondsSinceTick;

    public static SceneController.State SceneState => SceneController.Instance?.CurrentState ?? SceneController.State.GAMEPLAY_ACTIVE;

    public static TutorialController TutorialController => TutorialController.Instance;

    public static TutorialStepConfig? ActiveTutorialStepConfig => TutorialController.ActiveStepConfig;

    public static TutorialStepId ActiveTutorialStepId => TutorialController.ActiveTutorialStepId;

    public bool IsSceneInTutorialState() => SceneState == SceneController.State.TUTORIAL;

    public bool IsTutorialActive() => IsSceneInTutorialState() || ActiveTutorialStepConfig != null;

    public virtual void OnEvent(CanvasEvents.GameplayEnabledChanged e) { }

    public virtual void OnEvent(CanvasEvents.TutorialScreenChanged e) { }

    protected virtual void UpdatePlayingTick() { }

    protected virtual void UpdateTutorialTick() { }

    protected virtual void UpdatePausedTick() { }

    /// <summary>Every frame, in every state, after the state's tick.</summary>
    protected virtual void UpdateTick() { }

    protected override void OnCreate() => EventBus.Register(this);

    protected override void OnDestroy() => EventBus.UnRegister(this);

    protected override void Update()
    {
        // Who hurries a show on hurries no clock.
        _secondsSinceTick += Time.TimeScale * Time.RealDeltaSeconds;
        if (_secondsSinceTick > TickSeconds && SceneState != SceneController.State.NON_INITIALIZED)
        {
            _secondsSinceTick -= TickSeconds;
            if (SceneState == SceneController.State.GAMEPLAY_ACTIVE)
                UpdatePlayingTick();
            else if (SceneState == SceneController.State.GAMEPLAY_PAUSED)
                UpdatePausedTick();
            else
                UpdateTutorialTick();
        }
        if (!IsDestroyed)
            UpdateTick();
    }
}
