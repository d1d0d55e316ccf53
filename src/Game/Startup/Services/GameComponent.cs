namespace RibbonRoom;

/// <summary>
/// The base class of all game components. A component receives events from the event bus until it is destroyed.
/// <see cref="UpdateEveryFrame"/> is called in each frame. Every 0.1 s, a second update method is called, and the state of the game
/// determines which one: playing, paused or in a tutorial. Overrides of <see cref="OnCreate"/> and <see cref="OnDestroy"/> must call the
/// base method.
/// </summary>
public abstract partial class GameComponent
    : Component,
        IEventReceiver<ScreenEvents.BoardInteractivityChanged>,
        IEventReceiver<ScreenEvents.TutorialStepStartedOrEnded>
{
    public const float SecondsPerTick = 0.1f;

    private float _secondsSinceTick;

    public static BoardSceneController.State SceneState =>
        BoardSceneController.Instance?.CurrentState ?? BoardSceneController.State.GAMEPLAY_ACTIVE;

    public virtual void OnEvent(ScreenEvents.BoardInteractivityChanged e) { }

    public virtual void OnEvent(ScreenEvents.TutorialStepStartedOrEnded e) { }

    protected virtual void UpdateWhilePlaying() { }

    protected virtual void UpdateDuringTutorial() { }

    protected virtual void UpdateWhilePaused() { }

    /// <summary>
    /// Called in every frame, whatever the state of the game is. If the update method of the current state is due in the same frame, it is
    /// called first.
    /// </summary>
    protected virtual void UpdateEveryFrame() { }

    protected override void OnCreate() => EventBus.Register(this);

    protected override void OnDestroy() => EventBus.Unregister(this);

    protected override void Update()
    {
        // Countdowns must not run faster when the player fast-forwards an animation.
        _secondsSinceTick += Time.DeltaSecondsWithoutFastForward;
        if (_secondsSinceTick > SecondsPerTick && SceneState != BoardSceneController.State.NON_INITIALIZED)
        {
            _secondsSinceTick -= SecondsPerTick;
            switch (SceneState)
            {
                case BoardSceneController.State.GAMEPLAY_ACTIVE:
                    UpdateWhilePlaying();
                    break;
                case BoardSceneController.State.GAMEPLAY_PAUSED:
                    UpdateWhilePaused();
                    break;
                case BoardSceneController.State.TUTORIAL:
                    UpdateDuringTutorial();
                    break;
            }
        }
        if (!IsDestroyed)
            UpdateEveryFrame();
    }
}
