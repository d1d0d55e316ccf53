namespace Engine;

/// <summary>Something a node does. A hook that fails is logged and never stops the frame.</summary>
public abstract class Component
{
    private CancellationTokenSource? _life;
    private bool _enabled = true,
        _created,
        _ended;

    public Node Node { get; internal set; } = null!;

    public bool IsDestroyed => _ended || Node is { IsDestroyed: true };

    public bool Enabled
    {
        get => _enabled;
        set
        {
            _enabled = value;
            Refresh();
        }
    }

    /// <summary>Enabled, on an active node, and so being updated.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>Cancelled when the component is destroyed; every awaited step takes it.</summary>
    public CancellationToken Life => IsDestroyed ? new CancellationToken(true) : (_life ??= new CancellationTokenSource()).Token;

    internal bool IsStarted { get; private set; }

    /// <summary>Takes this component off its node, which lives on.</summary>
    public void Remove()
    {
        End();
        Node.Detach(this);
    }

    /// <summary>Inside the call that makes it, also on an inactive node. A view's members are filled by then; parents come first.</summary>
    protected virtual void OnCreate() { }

    /// <summary>Before the first frame in which it runs.</summary>
    protected virtual void OnStart() { }

    protected virtual void OnEnable() { }

    protected virtual void OnDisable() { }

    protected virtual void OnDestroy() { }

    /// <summary>Every 0.02 s of game time.</summary>
    protected virtual void FixedUpdate() { }

    protected virtual void Update() { }

    /// <summary>After tweens, figures and particles have moved.</summary>
    protected virtual void LateUpdate() { }

    internal void Create()
    {
        if (_created || IsDestroyed)
            return;
        _created = true;
        Components.Join(this);
        Run(Hook.Create);
    }

    internal void Refresh()
    {
        var running = _created && _enabled && !IsDestroyed && Node.IsActiveInTree;
        if (running == IsRunning)
            return;
        IsRunning = running;
        if (running && !IsStarted)
            Components.AwaitStart(this);
        Run(running ? Hook.Enable : Hook.Disable);
    }

    internal void End()
    {
        if (_ended)
            return;
        _ended = true;
        Refresh();
        if (_created)
            Run(Hook.Destroy);
        _life?.Cancel();
    }

    internal void Run(Hook hook)
    {
        try
        {
            switch (hook)
            {
                case Hook.Create:
                    OnCreate();
                    break;
                case Hook.Start:
                    IsStarted = true;
                    OnStart();
                    break;
                case Hook.Enable:
                    OnEnable();
                    break;
                case Hook.Disable:
                    OnDisable();
                    break;
                case Hook.Destroy:
                    OnDestroy();
                    break;
                case Hook.FixedUpdate:
                    FixedUpdate();
                    break;
                case Hook.Update:
                    Update();
                    break;
                case Hook.Animate:
                    ((IAnimated)this).Animate();
                    break;
                case Hook.LateUpdate:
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

internal enum Hook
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

/// <summary>Figures and particles, which move after the tweens.</summary>
internal interface IAnimated
{
    void Animate();
}
