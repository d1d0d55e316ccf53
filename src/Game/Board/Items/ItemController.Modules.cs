namespace VevazAzovaz.Board;

public partial class ItemController
{
    private readonly List<ItemControllerModuleBase> _modules = [];

    public SpawnerClockController? SpawnerClockController => Module<SpawnerClockController>();
    public ItemControllerDialogue? ItemControllerDialogue => Module<ItemControllerDialogue>();
    public ItemControllerTick? ItemControllerTick => Module<ItemControllerTick>();
    public ItemControllerProgressBar? ItemControllerProgressBar => Module<ItemControllerProgressBar>();
    public ItemControllerProgressText? ItemControllerProgressText => Module<ItemControllerProgressText>();
    public ItemControllerMaxBadge? ItemControllerMaxBadge => Module<ItemControllerMaxBadge>();
    public ItemControllerBox? ItemControllerBox => Module<ItemControllerBox>();
    public ItemControllerLock? ItemControllerLock => Module<ItemControllerLock>();
    public ItemControllerBubble? ItemControllerBubble => Module<ItemControllerBubble>();
    public ItemControllerSpawnerEnergy? ItemControllerSpawnerEnergy => Module<ItemControllerSpawnerEnergy>();
    public ItemControllerTreasureBoxUnlock? ItemControllerTreasureBoxUnlock => Module<ItemControllerTreasureBoxUnlock>();
    public ItemControllerTreasureBoxOpened? ItemControllerTreasureBoxOpened => Module<ItemControllerTreasureBoxOpened>();

    public ItemControllerBubble GetBubble() => Attach<ItemControllerBubble>(Node);

    public ItemControllerBox GetBox() => Attach<ItemControllerBox>(Node);

    public ItemControllerDialogue GetDialogue() => Attach<ItemControllerDialogue>(Node);

    public ItemControllerLock GetLock() => Attach<ItemControllerLock>(Node);

    public ItemControllerMaxBadge GetItemMaxBadge() => Attach<ItemControllerMaxBadge>(Node);

    public ItemControllerProgressBar GetProgressBar() => Attach<ItemControllerProgressBar>(Node);

    public ItemControllerProgressText GetProgressText() => Attach<ItemControllerProgressText>(IconTransform);

    public ItemControllerSpawnerEnergy GetSpawnerEnergy() => Attach<ItemControllerSpawnerEnergy>(SpawnerItemsParent);

    public ItemControllerTick GetItemTick() => Attach<ItemControllerTick>(Node);

    public ItemControllerTreasureBoxOpened GetTreasureBoxOpened() => Attach<ItemControllerTreasureBoxOpened>(IconTransform);

    public ItemControllerTreasureBoxOpenSprite GetTreasureBoxOpenSprite() => Attach<ItemControllerTreasureBoxOpenSprite>(IconTransform);

    public ItemControllerTreasureBoxUnlock GetTreasureBoxUnlock() => Attach<ItemControllerTreasureBoxUnlock>(SpawnerItemsParent);

    public SpawnerClockController GetSpawnerClock() => Attach<SpawnerClockController>(Node);

    public void DestroyItemBubble() => Detach<ItemControllerBubble>();

    public void DestroyItemBox() => Detach<ItemControllerBox>();

    public void DestroyItemDialogue() => Detach<ItemControllerDialogue>();

    public void DestroyItemLock() => Detach<ItemControllerLock>();

    public void DestroyItemMaxLevelBadge() => Detach<ItemControllerMaxBadge>();

    public void DestroyItemProgressBar() => Detach<ItemControllerProgressBar>();

    public void DestroyItemSpawnerEnergy() => Detach<ItemControllerSpawnerEnergy>();

    public void DestroyItemTick() => Detach<ItemControllerTick>();

    public void DestroyItemTreasureBoxOpenSprite() => Detach<ItemControllerTreasureBoxOpenSprite>();

    public void DestroyItemTreasureBoxUnlock() => Detach<ItemControllerTreasureBoxUnlock>();

    public void DestroySpawnerClock() => Detach<SpawnerClockController>();

    public Node? GetDialogueObject() => ItemControllerDialogue?.Node;

    public bool IsDialogueActive() => ItemControllerDialogue?.Node.IsActiveInTree == true;

    public void CreateTreasureBoxUnlock() => GetTreasureBoxUnlock();

    public void SetBarFillAmount(int amount) => ItemControllerProgressBar?.SetFillAmount(amount);

    public void SetSpawnerEnergyParticle(bool enable) => ItemControllerSpawnerEnergy?.SetEnergyParticle(enable);

    public void ArrangeItemProgressBar(bool isActive, int maxProgress, int currentProgress)
    {
        if (isActive)
            GetProgressBar().InitProgressBar(maxProgress, currentProgress);
        else
            DestroyItemProgressBar();
    }

    /// <summary>Shows what a progressive item wants next.</summary>
    public void OpenProgressiveDialogue()
    {
        if (ItemRuntimeData.CurrentGoal is not { } goal)
            return;
        if (Board.BoardData.GetBoardItemDataFallback(goal.SetID, goal.Level, false, false) is { } wanted)
            GetDialogue().SetGoalData(wanted);
    }

    /// <summary>Gives a spawner the sparkle, energy mark or clock that its state calls for.</summary>
    public void ArrangeSpawnerParticle(SpawnerState eSpawnerState, bool animateClockDisappear)
    {
        if (!IsSpawner() || Entity.IsInactiveItem())
        {
            ItemParticleController.StopSpawnerParticles();
            DestroyItemSpawnerEnergy();
            ArrangeSpawnerClockStatus(false, animateClockDisappear);
            return;
        }
        if (ItemRuntimeData.DezovHintLock)
            return;

        var filled = eSpawnerState != SpawnerState.NO_CAPACITY;
        var (ready, marked, charging) = Data switch
        {
            BoardItemPerishableSpawner perishable => (true, perishable.IsUseEnergySprite(), false),
            BoardItemChestSpawner => (Entity.ChestState == ChestState.CHARGED, false, Entity.ChestState == ChestState.CHARGING),
            BoardItemAutoSpawner => (filled, false, !filled),
            _ => (filled, filled, !filled),
        };
        if (marked)
            GetSpawnerEnergy();
        else
            DestroyItemSpawnerEnergy();
        ItemParticleController.ArrangeSpawnerParticle(ready);
        ArrangeSpawnerClockStatus(charging, Data is not BoardItemPerishableSpawner);
    }

    public void ArrangeSpawnerClockStatus(bool enable, bool disableWithAnimation) =>
        (enable ? GetSpawnerClock() : SpawnerClockController)?.ArrangeClockStatus(enable, disableWithAnimation);

    public void ArrangeOpenChestSpawnerState()
    {
        if (Data is BoardItemChestSpawner { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetRenderer(false);
        GetTreasureBoxOpened();
        EventBus<AnimationEvent.SpawnerHintAdd>.Raise(new(this));
    }

    private void CheckItemLock()
    {
        if (Entity.IsOnlyJelly())
            GetLock();
        else
            DestroyItemLock();
    }

    private void SetMaxLevelBadge()
    {
        if (!Entity.IsBoxed && Board.BoardData.IsItemMaxLevel(Entity.SetID, Entity.Level))
            GetItemMaxBadge();
        else
            DestroyItemMaxLevelBadge();
    }

    private T? Module<T>()
        where T : ItemControllerModuleBase
    {
        foreach (var module in _modules)
            if (module is T found)
                return found;
        return null;
    }

    private T Attach<T>(Node parent)
        where T : ItemControllerModuleBase
    {
        if (Module<T>() is { } attached)
            return attached;
        var module = Board.ItemControllerFactory.GetItemModule<T>(this, parent);
        _modules.Add(module);
        return module;
    }

    private void Detach<T>()
        where T : ItemControllerModuleBase
    {
        if (Module<T>() is not { } module)
            return;
        _modules.Remove(module);
        module.DestroyModule();
    }

    private void DestroyAllModules()
    {
        foreach (var module in _modules)
            module.DestroyModule();
        _modules.Clear();
    }
}
