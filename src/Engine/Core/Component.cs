namespace Engine;

/// <summary>
/// Adds behavior to a node. Subclasses override methods such as Update, which the engine calls. Exceptions in these methods are logged and
/// never stop the frame.
/// </summary>
public abstract class Component
{
    private CancellationTokenSource? _destroyTokenSource;
    private bool _enabled = true,
        _isCreated,
        _isDestroyed;

    public Node Node { get; internal set; } = null!;

    public bool IsDestroyed => _isDestroyed || Node is { IsDestroyed: true };

    public bool Enabled
    {
        get => _enabled;
        set
        {
            _enabled = value;
            UpdateIsActiveAndEnabled();
        }
    }

    public bool IsActiveAndEnabled { get; private set; }

    /// <summary>Canceled when the component is destroyed. All its asynchronous steps should use this token.</summary>
    public CancellationToken DestroyToken =>
        IsDestroyed ? new CancellationToken(true) : (_destroyTokenSource ??= new CancellationTokenSource()).Token;

    internal bool IsStarted { get; private set; }

    /// <summary>Removes this component from its node, which continues to exist.</summary>
    public void RemoveFromNode()
    {
        DestroyComponent();
        Node.DetachComponent(this);
    }

    /// <summary>
    /// Called while the component is created, even if the node is inactive. The values from the view file are already set, and parents are
    /// created before their children.
    /// </summary>
    protected virtual void OnCreate() { }

    /// <summary>Called before the first frame in which the component runs.</summary>
    protected virtual void OnStart() { }

    protected virtual void OnEnable() { }

    protected virtual void OnDisable() { }

    protected virtual void OnDestroy() { }

    /// <summary>Called every 0.02 s of game time.</summary>
    protected virtual void FixedUpdate() { }

    protected virtual void Update() { }

    /// <summary>Called after tweens, figures and particles have moved.</summary>
    protected virtual void LateUpdate() { }

    internal void RegisterAndCallOnCreate()
    {
        if (_isCreated || IsDestroyed)
            return;
        _isCreated = true;
        ComponentScheduler.Register(this);
        RunLifecycleHook(LifecycleHook.Create);
    }

    internal void UpdateIsActiveAndEnabled()
    {
        var running = _isCreated && _enabled && !IsDestroyed && Node.IsActiveInTree;
        if (running == IsActiveAndEnabled)
            return;
        IsActiveAndEnabled = running;
        if (running && !IsStarted)
            ComponentScheduler.QueueForStart(this);
        RunLifecycleHook(running ? LifecycleHook.Enable : LifecycleHook.Disable);
    }

    internal void DestroyComponent()
    {
        if (_isDestroyed)
            return;
        _isDestroyed = true;
        UpdateIsActiveAndEnabled();
        if (_isCreated)
            RunLifecycleHook(LifecycleHook.Destroy);
        _destroyTokenSource?.Cancel();
    }

    internal void RunLifecycleHook(LifecycleHook hook)
    {
        try
        {
            switch (hook)
            {
                case LifecycleHook.Create:
                    OnCreate();
                    break;
                case LifecycleHook.Start:
                    IsStarted = true;
                    OnStart();
                    break;
                case LifecycleHook.Enable:
                    OnEnable();
                    break;
                case LifecycleHook.Disable:
                    OnDisable();
                    break;
                case LifecycleHook.Destroy:
                    OnDestroy();
                    break;
                case LifecycleHook.FixedUpdate:
                    FixedUpdate();
                    break;
                case LifecycleHook.Update:
                    Update();
                    break;
                case LifecycleHook.Animate:
                    ((IAnimated)this).AdvanceAnimation();
                    break;
                case LifecycleHook.LateUpdate:
                    LateUpdate();
                    break;
            }
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
        }
    }
}

internal enum LifecycleHook
{
    FixedUpdate,
    Update,
    Animate,
    LateUpdate,
    Create,
    Start,
    Enable,
    Disable,
    Destroy,
}

/// <summary>A component that moves after the tweens in each frame: a figure or particles.</summary>
internal interface IAnimated
{
    void AdvanceAnimation();
}
