namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    private readonly List<ItemControllerModuleBase> _modules = [];

    protected IReadOnlyList<ItemControllerModuleBase> Modules => _modules;

    public ItemControllerLock? ItemControllerLock => Module<ItemControllerLock>();

    public ItemControllerBox GetBox() => Attach<ItemControllerBox>(Node);

    public ItemControllerLock GetLock() => Attach<ItemControllerLock>(Node);

    public ItemControllerMaxBadge GetItemMaxBadge() => Attach<ItemControllerMaxBadge>(Node);

    public void DestroyItemBox() => Detach<ItemControllerBox>();

    public void DestroyItemLock() => Detach<ItemControllerLock>();

    public void DestroyItemMaxLevelBadge() => Detach<ItemControllerMaxBadge>();

    public void OnEvent(DebugEvent.ShowDebugLayers e)
    {
        if (IsOnBoard)
            CheckItemDebug();
    }

    /// <summary>Grows out of nothing where it stands.</summary>
    public void Appear()
    {
        SetScale(0);
        Kill(ref _lift);
        _lift = Node.ScaleTo(1, 0.3f).With(Ease.OutBack);
    }

    /// <summary>Up and down again by shifting the pivot, which leaves the position to whatever moves the item meanwhile.</summary>
    public Tween Hop(float height, float seconds) =>
        Tween.Progress(seconds, t => Node.Pivot = new Vector2(0.5f, 0.5f - 4 * height * t * (1 - t)), Node).With(Ease.Linear);

    /// <summary>Stops everything that moves the item, where it is.</summary>
    public void KillTweens()
    {
        Kill(ref ItemRuntimeData.PanelSpawnSequence);
        KillMergeHintAnimation();
        Kill(ref ItemRuntimeData.ClickSequence);
        Kill(ref ItemRuntimeData.SpawnerHintSequence);
        AnimationController.KillActiveLoops();
        Node.KillTweens();
        ItemIcon.DoKillTransform();
    }

    public void KillMergeHintAnimation() => Kill(ref ItemRuntimeData.MergeHintSequence);

    /// <summary>An item that is still on its way lands now.</summary>
    public void EndArrival() => Complete(ref ItemRuntimeData.PanelSpawnSequence);

    /// <summary>Lands the item if it is still on its way and ends its idle motions, so that something else may take it over.</summary>
    public void Settle()
    {
        EndArrival();
        Board.Hints.GiveBack(this);
        Complete(ref ItemRuntimeData.ClickSequence);
        Complete(ref ItemRuntimeData.SpawnerHintSequence);
    }

    /// <summary>Lets the item be moved if nothing holds it in place.</summary>
    protected void ResetMovable()
    {
        Movable.SetStatus(Entity.IsMovable() ? DraggableItem.Status.DEFAULT : DraggableItem.Status.LOCKED);
        Movable.SetInteractionStatus(DraggableItem.InteractionStatus.ACTIVE);
    }

    protected void ShowIcon()
    {
        ItemIcon.Initialize(this);
        ItemIcon.SetSprite(Data.Image);
        ItemIcon.SetShown(!Entity.IsBoxed);
        ItemIcon.ResetPositionAndScale(RestScale);
        CheckItemDebug();
    }

    /// <summary>Leaves nothing of the item on the pooled object.</summary>
    protected void Strip()
    {
        foreach (var module in _modules)
            module.DestroyModule();
        _modules.Clear();
        ItemParticleController.Destroy();
        SetScale(1);
        Node.Rotation = 0;
        LiftShadow.Alpha = 0;
    }

    protected void CheckItemDebug()
    {
        if (DebugOptions.Current.ShowDebugLayers)
            Attach<ItemControllerDebug>(Node);
        else
            Detach<ItemControllerDebug>();
    }

    protected void CheckItemLock()
    {
        if (Entity.IsOnlyJelly())
            GetLock();
        else
            DestroyItemLock();
    }

    protected void SetMaxLevelBadge()
    {
        if (!Entity.IsBoxed && Board.IsTopLevel(this))
            GetItemMaxBadge();
        else
            DestroyItemMaxLevelBadge();
    }

    /// <summary>Stops a motion where it is.</summary>
    protected static void Kill(ref Tween? running)
    {
        (var tween, running) = (running, null);
        tween?.Kill();
    }

    /// <summary>Jumps to a motion's end.</summary>
    protected static void Complete(ref Tween? running)
    {
        (var tween, running) = (running, null);
        tween?.Kill(complete: true);
    }

    /// <summary>Of exactly that class: an open chest is no still picture of one, although it derives from it.</summary>
    protected T? Module<T>()
        where T : ItemControllerModuleBase
    {
        foreach (var module in _modules)
            if (module.GetType() == typeof(T))
                return (T)module;
        return null;
    }

    protected T Attach<T>(Node parent)
        where T : ItemControllerModuleBase
    {
        if (Module<T>() is { } attached)
            return attached;
        var module = Board.ItemControllerFactory.GetItemModule<T>(this, parent)!;
        _modules.Add(module);
        return module;
    }

    protected void Detach<T>()
        where T : ItemControllerModuleBase
    {
        if (Module<T>() is not { } module)
            return;
        _modules.Remove(module);
        module.DestroyModule();
    }
}
