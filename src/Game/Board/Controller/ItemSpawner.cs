/*
 * Brings the board's views in line with a saved board that changes first: the new item is read
 * from the saved position and shown through ItemPlacer. Taps arrive with a finished SavedSpawn,
 * whereas choice boxes and auto spawners call SavedBoardSpawner here before anything is shown. The
 * three public methods end by saving the player data, or shortly before the closing effect.
 * Tutorial, session and report work runs inside Log.RunAndLogErrors, so that a failure there does
 * not keep an item from appearing.
 */
namespace RibbonRoom;

/// <summary>
/// Shows the items that come out of spawners, chests and boxes. <see cref="SavedBoardSpawner"/> has put them on the saved board.
/// </summary>
public sealed class ItemSpawner(
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    BoardTutorial tutorial,
    ItemPlacer placer,
    BoardParticleData particleData
)
{
    public void ReplaceChoiceBoxWithItem(ItemController choiceBox, BoardItemData chosenItem)
    {
        // A box that has already left the board is ignored, so its cell is not replaced a second
        // time.
        if (!choiceBox.IsOnBoard)
            return;
        var position = choiceBox.GetBoardPosition();
        session.SavedBoardSpawner.ReplaceChoiceBox(position.SavedPosition, chosenItem);
        placer.ShowItemRemoval(choiceBox);
        placer.ShowSavedItem(position, ItemOrigin.Unpacked);
        session.SavePlayerData();
        // The effect is placed by the cell, because the box's own view has been removed by now.
        PlaySpawnerVanishEffect(particleData.SetPickBoxParticle, position.Cell.Node.WorldPosition);
    }

    public void ShowSpawnOnTap(ItemController spawner, BoardPosition target, SavedSpawn spawn, int spentEnergy)
    {
        EventBus<BoardEvents.SpawnStarted>.Raise(new(spawner));
        // A spawn may give no item and still use up the spawner, so the two flags are checked
        // separately.
        if (spawn.HasGivenItem)
        {
            Log.RunAndLogErrors(() => CountSpawnForTutorialAndSession(spawner, spentEnergy));
            ShowSpawnedItem(spawner, target);
        }
        // The spawner goes only after its item is shown, because ShowSpawnedItem still needs the
        // spawner's cell as the starting point.
        if (spawn.IsUsedUp)
            ShowUsedUpSpawner(spawner);
        session.SavePlayerData();
    }

    /// <summary>Lets an auto spawner fill the free cells around it.</summary>
    public void SpawnIntoNeighborCells(ItemController spawner, long spawnTimeMs)
    {
        var freeCells = grid.GetFreeNeighborCoordinatesDiagonalsLast(spawner.Entity.BoardIndex);
        if (freeCells.Count == 0)
            return;
        // Read before SpawnAutomatically runs, because ShowSpawnerState below is passed the
        // earlier state.
        var oldState = spawner.Entity.SpawnerState;
        var freePositions = freeCells.ConvertAll(cell => grid.GetBoardPosition(cell)!.SavedPosition);
        // Only the positions that SpawnAutomatically returns have received an item; other free
        // cells stay as they are.
        foreach (var position in session.SavedBoardSpawner.SpawnAutomatically(spawner.Entity, freePositions, spawnTimeMs))
            ShowSpawnedItem(spawner, grid.GetBoardPosition(position.Index)!);
        spawner.Animations.PlayClick();
        spawner.Charging.ShowSpawnerState(oldState);
        session.SavePlayerData();
    }

    private void CountSpawnForTutorialAndSession(ItemController spawner, int spentEnergy)
    {
        if (spawner.Data is RechargingSpawnerBoardItem)
            tutorial.SkipSportsBagTutorialIfTapped(spawner.Entity);
        if (spawner.Data.IsRechargingOrPerishableSpawner())
            session.PlayerSave.CountEnergySpentOnSpawningInSession(spentEnergy, session.GetBoardType());
    }

    private void ShowSpawnedItem(ItemController spawner, BoardPosition target)
    {
        var origin = spawner.Data is PerishableSpawnerBoardItem ? ItemOrigin.FromBox : ItemOrigin.FromSpawner;
        // The saved position must already hold the spawned item, otherwise this line throws.
        var spawnedData = session.BoardData.GetItemData(target.SavedPosition.Item!.ToItemInfo())!;
        placer.ShowSavedItem(target, origin, spawner.GetCell().Node);
        Log.RunAndLogErrors(() =>
            reports.ReportItemAction(
                ItemPointerInput.BoardActionType.Spawn,
                spawner.Entity.BoardIndex,
                target.Coordinate,
                spawnedData,
                spawner.Data
            )
        );
    }

    private void ShowUsedUpSpawner(ItemController spawner)
    {
        // Position and effect are taken while the spawner is still on the board; the position is
        // needed again after its removal.
        var position = spawner.GetBoardPosition();
        Log.RunAndLogErrors(() => PlaySpawnerVanishEffect(FindVanishEffectName(spawner), spawner.Node.WorldPosition));
        placer.ShowItemRemoval(spawner);
        // An item in the save at this point is what the spawner left behind, and it takes over the
        // cell.
        if (position.SavedPosition.Item != null)
            placer.ShowSavedItem(position, ItemOrigin.Remains);
    }

    private string? FindVanishEffectName(ItemController spawner) =>
        spawner.Data is PerishableSpawnerBoardItem box
            ? SpawnerVanishEffects.FindPerishableSpawnerEffectName(
                box,
                hasNoReplacement: box.Remains == null,
                session.BoardData,
                particleData
            )
            : SpawnerVanishEffects.FindChestEffectName(spawner.Data, particleData);

    private static void PlaySpawnerVanishEffect(string? effectName, Vector2 position)
    {
        // Without an effect there is no sound either.
        if (effectName == null)
            return;
        VisualEffects.Play(effectName, position);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
