namespace RibbonRoom;

/// <summary>Shows the hints of spawners, and blocks auto spawners while another item needs the free cells.</summary>
public sealed class SpawnerControl(BoardSession session, BoardGrid grid, BoardTutorial tutorial)
{
    /// <summary>True while auto spawners neither produce items nor recharge.</summary>
    public bool AreAutoSpawnersBlocked { get; private set; }

    public List<ItemController> Spawners { get; } = [];

    public void BlockAutoSpawners() => AreAutoSpawnersBlocked = true;

    public void UnblockAutoSpawners() => AreAutoSpawnersBlocked = false;

    public void RegisterSpawner(ItemController item)
    {
        if (!Spawners.Contains(item))
            Spawners.Add(item);
    }

    public void UpdateSpawnerIndicators()
    {
        foreach (var position in grid.Positions)
            if (position.Item is { } item && item.IsSpawner())
                item.UpdateSpawnerIndicators();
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
        if (Spawners.Exists(static spawner => spawner.ItemRuntimeData.IsSpawnerHintPlaying))
            return;
        foreach (var spawner in Spawners)
        {
            if (!CurrentGame.ItemChains.IsItemSetArchived(spawner.Entity.SetID))
                spawner.Animations.TryStartSpawnerHint();
            spawner.UpdateSpawnerIndicators();
        }
    }
}
