/*
 * Looks up, attaches and removes the optional display modules of an item, such as its bar, clock,
 * dialogue and energy mark. The nullable properties only look a module up, the Get methods attach
 * it under a chosen parent node, and the Destroy methods detach it. The methods further down build
 * on these and decide from the item's data and state which modules it should have.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public SpawnerCountdownController? SpawnerClockController => Module<SpawnerCountdownController>();
    public ItemControllerDialogue? ItemControllerDialogue => Module<ItemControllerDialogue>();
    public ItemControllerCheckMark? ItemControllerTick => Module<ItemControllerCheckMark>();
    public ItemControllerProgressBar? ItemControllerProgressBar => Module<ItemControllerProgressBar>();
    public ItemControllerProgressText? ItemControllerProgressText => Module<ItemControllerProgressText>();
    public ItemControllerSpawnerEnergy? ItemControllerSpawnerEnergy => Module<ItemControllerSpawnerEnergy>();
    public ItemControllerTreasureBoxUnlock? ItemControllerTreasureBoxUnlock => Module<ItemControllerTreasureBoxUnlock>();
    public ItemControllerTreasureBoxOpened? ItemControllerTreasureBoxOpened => Module<ItemControllerTreasureBoxOpened>();

    public ItemControllerBubble GetBubble() => Attach<ItemControllerBubble>(Node);

    public ItemControllerDialogue GetDialogue() => Attach<ItemControllerDialogue>(Node);

    public ItemControllerProgressBar GetProgressBar() => Attach<ItemControllerProgressBar>(Node);

    public ItemControllerProgressText GetProgressText() => Attach<ItemControllerProgressText>(IconTransform);

    public ItemControllerSpawnerEnergy GetSpawnerEnergy() => Attach<ItemControllerSpawnerEnergy>(SpawnerItemsParent);

    public ItemControllerCheckMark GetItemTick() => Attach<ItemControllerCheckMark>(Node);

    public ItemControllerTreasureBoxOpened GetTreasureBoxOpened() => Attach<ItemControllerTreasureBoxOpened>(IconTransform);

    public ItemControllerTreasureBoxOpenSprite GetTreasureBoxOpenSprite() => Attach<ItemControllerTreasureBoxOpenSprite>(IconTransform);

    public ItemControllerTreasureBoxUnlock GetTreasureBoxUnlock() => Attach<ItemControllerTreasureBoxUnlock>(SpawnerItemsParent);

    public SpawnerCountdownController GetSpawnerClock() => Attach<SpawnerCountdownController>(Node);

    public void DestroyItemBubble() => Detach<ItemControllerBubble>();

    public void DestroyItemDialogue() => Detach<ItemControllerDialogue>();

    public void DestroyItemProgressBar() => Detach<ItemControllerProgressBar>();

    public void DestroyItemSpawnerEnergy() => Detach<ItemControllerSpawnerEnergy>();

    public void DestroyItemTick() => Detach<ItemControllerCheckMark>();

    public void DestroyItemTreasureBoxOpenSprite() => Detach<ItemControllerTreasureBoxOpenSprite>();

    public void DestroyItemTreasureBoxUnlock() => Detach<ItemControllerTreasureBoxUnlock>();

    public void DestroySpawnerClock() => Detach<SpawnerCountdownController>();

    public Node? GetDialogueObject() => ItemControllerDialogue?.Node;

    public void CreateTreasureBoxUnlock() => GetTreasureBoxUnlock();

    /// <summary>
    /// Without a bar this does nothing, so callers need not check for one first.
    /// </summary>
    public void SetBarFillAmount(int amount) => ItemControllerProgressBar?.SetFillAmount(amount);

    public override void SetSpawnerEnergyParticle(bool enable) => ItemControllerSpawnerEnergy?.SetEnergyParticle(enable);

    /// <summary>
    /// Passing false removes the bar altogether, and the two numbers are then ignored.
    /// </summary>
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
        // The dialogue is attached only after the lookup has succeeded, so a goal without item
        // data opens no empty one.
        if (Board.BoardData.GetExactItemData(goal.SetID, goal.Level) is { } wanted)
            GetDialogue().SetGoalData(wanted);
    }

    /// <summary>Gives a spawner the sparkle, energy mark or clock that its state calls for.</summary>
    public void ArrangeSpawnerParticle()
    {
        // Items that are no spawners, or are inactive, lose particles and energy mark. Their clock
        // is only stopped, not detached.
        if (!IsSpawner() || Entity.IsInactiveItem())
        {
            ItemParticleController.StopSpawnerParticles();
            DestroyItemSpawnerEnergy();
            SpawnerClockController?.SetRunning(false);
            return;
        }
        // Checked after the inactive case, so that an item that went inactive is cleared even
        // during a merge hint. Otherwise the hint leaves everything as it is.
        if (ItemRuntimeData.MergeHintLock)
            return;

        var filled = Entity.SpawnerState != SpawnerState.NO_CAPACITY;
        // The flags mean sparkle, energy mark and running clock. An auto spawner with NO_CAPACITY
        // gives (false, false, true), so only its clock runs; with capacity it gives (true, false,
        // false), as it is not marked for energy. A perishable spawner sparkles whatever its
        // SpawnerState, and its mark depends on UsesEnergy. A chest goes by ChestState instead,
        // and one that is neither charged nor charging gets none of the three.
        var (ready, marked, charging) = Data switch
        {
            BoardItemPerishableSpawner perishable => (true, perishable.Config.UsesEnergy, false),
            BoardItemChestSpawner => (Entity.ChestState == ChestState.CHARGED, false, Entity.ChestState == ChestState.CHARGING),
            BoardItemAutoSpawner => (filled, false, !filled),
            _ => (filled, filled, !filled),
        };
        if (marked)
            GetSpawnerEnergy();
        else
            DestroyItemSpawnerEnergy();
        // After the sparkle, the clock: it is attached only for an item that charges. In the other
        // case an existing clock is stopped, and none is created just to be stopped.
        ItemParticleController.ArrangeSpawnerParticle(ready);
        (charging ? GetSpawnerClock() : SpawnerClockController)?.SetRunning(charging);
    }

    /// <summary>
    /// Replaces the icon with the opened box and adds the item to the board's spawners. A chest
    /// that keeps its default sprite returns before both steps.
    /// </summary>
    private void ArrangeOpenChestSpawnerState()
    {
        if (Data is BoardItemChestSpawner { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetShown(false);
        GetTreasureBoxOpened();
        Board.AddSpawner(this);
    }
}
