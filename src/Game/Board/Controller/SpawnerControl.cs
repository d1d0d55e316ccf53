namespace RibbonRoom;

/// <summary>Shows the hints of spawners, and blocks auto spawners while another item needs the free cells.</summary>
public sealed class SpawnerControl(BoardSession session, BoardGrid grid, BoardTutorial tutorial, LastSale lastSale)
{
    private readonly List<AutoSpawnerBlock> _autoSpawnerBlocks = [];

    /// <summary>
    /// True while auto spawners neither produce items nor recharge. This includes the time in which the player can undo a sale, because the
    /// sold item needs a free cell to return to.
    /// </summary>
    public bool AreAutoSpawnersBlocked => _autoSpawnerBlocks.Count > 0 || lastSale.CanUndo;

    public IEnumerable<ItemController> Spawners => grid.Items.Where(static item => item.IsSpawner());

    /// <summary>Blocks all auto spawners of the board until the returned block is disposed. Other blocks stay.</summary>
    public IDisposable BlockAutoSpawners() => new AutoSpawnerBlock(_autoSpawnerBlocks);

    public void UpdateSpawnerIndicators()
    {
        foreach (var spawner in Spawners)
            spawner.UpdateSpawnerIndicators();
    }

    public void UpdateSpawnersDuringTutorial()
    {
        if (session.IsEventBoard)
            return;
        switch (tutorial.ActiveStep?.SpawnerHints)
        {
            case null or SpawnerHintsDuringStep.Hidden:
                HideSpawnerParticles();
                break;
            case SpawnerHintsDuringStep.Shown:
                StartSpawnerHintAnimations();
                break;
        }
    }

    private void HideSpawnerParticles()
    {
        foreach (var spawner in Spawners)
            if (spawner.ItemEffectsController.IsSpawnerParticleActive)
                spawner.ItemEffectsController.HideSpawnerParticle();
    }

    /// <summary>Starts the hint animations of all spawners at the same time, once all previous ones have ended.</summary>
    public void StartSpawnerHintAnimations()
    {
        if (Spawners.Any(static spawner => spawner.ItemRuntimeData.IsSpawnerHintPlaying))
            return;
        foreach (var spawner in Spawners)
        {
            if (!CurrentGame.ItemChains.IsItemSetArchived(spawner.Entity.SetID))
                spawner.Animations.TryStartSpawnerHint();
            spawner.UpdateSpawnerIndicators();
        }
    }

    private sealed class AutoSpawnerBlock : IDisposable
    {
        private readonly List<AutoSpawnerBlock> _activeBlocks;

        public AutoSpawnerBlock(List<AutoSpawnerBlock> activeBlocks)
        {
            _activeBlocks = activeBlocks;
            activeBlocks.Add(this);
        }

        public void Dispose() => _activeBlocks.Remove(this);
    }
}
