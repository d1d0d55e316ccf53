namespace RibbonRoom;

/// <summary>
/// The base of every game component: it is on the event bus for its life, ticks every frame, and ticks by game state every 0.1 s.
/// A class that overrides <see cref="OnCreate"/> or <see cref="OnDestroy"/> calls the base version.
/// </summary>
public abstract partial class BaseSubscriber
    : Component,
        IEventReceiver<CanvasEvent.GameplayStatusUpdate>,
        IEventReceiver<CanvasEvent.TutorialScreenStatusChange>
{
    public const float TickSeconds = 0.1f;

    private float _time;

    public static SceneController.State GameState => SceneController.Instance?.GameStatus ?? SceneController.State.GAMEPLAY_ACTIVE;

    public static TutorialController TutorialController => TutorialController.Instance;

    public static TutorialStepConfig? ActiveTutorialStepConfig => TutorialController.ActiveTutorial;

    public static TutorialIndex ActiveIndex => TutorialController.ActiveIndex;

    public bool IsTutorialState() => GameState == SceneController.State.TUTORIAL;

    public bool IsTutorialActive() => IsTutorialState() || ActiveTutorialStepConfig != null;

    public virtual void OnEvent(CanvasEvent.GameplayStatusUpdate e) { }

    public virtual void OnEvent(CanvasEvent.TutorialScreenStatusChange e) { }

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
        _time += Time.Scale * Time.RealDelta;
        if (_time > TickSeconds && GameState != SceneController.State.NON_INITIALIZED)
        {
            _time -= TickSeconds;
            if (GameState == SceneController.State.GAMEPLAY_ACTIVE)
                UpdatePlayingTick();
            else if (GameState == SceneController.State.GAMEPLAY_PAUSED)
                UpdatePausedTick();
            else
                UpdateTutorialTick();
        }
        if (!IsDestroyed)
            UpdateTick();
    }
}
