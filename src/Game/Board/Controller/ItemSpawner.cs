namespace RibbonRoom;

/// <summary>Takes items out of spawners, chests and boxes.</summary>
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
        if (!choiceBox.IsOnBoard)
            return;
        var box = choiceBox.Entity;
        var position = choiceBox.GetBoardPosition();
        BoardPositionEntity.SetItems((position.SavedPosition, ItemEntityFactory.Create(chosenItem.ToItemInfo(), $"{box}")));
        placer.ShowItemRemoval(choiceBox);
        placer.ShowSavedItem(position, ItemOrigin.Unpacked);
        session.SavePlayerData();
        PlaySpawnerVanishEffect(particleData.SetPickBoxParticle, position.Cell.Node.WorldPosition);
    }

    /// <summary>Saves the next item of a tapped spawner, box or chest on a free cell. A spawner that is used up leaves the save.</summary>
    /// <param name="spentEnergy">The energy spent on this tap. More energy can raise the level of the spawned item.</param>
    /// <returns>Shows the change.</returns>
    public Action SpawnItemInSave(ItemController spawner, Coordinate targetCoordinate, int spentEnergy)
    {
        var picked = PickItemToSpawn(spawner, spentEnergy);
        var targetPosition = grid.GetBoardPosition(targetCoordinate)!;
        List<(BoardPositionEntity, ItemEntity?)> changes = [];
        if (picked != null)
            changes.Add((targetPosition.SavedPosition, CreateSpawnedItem(spawner, picked)));
        var isUsedUp = spawner.Data is not RechargingSpawnerBoardItem && spawner.Entity.CurrentCapacity <= 0;
        if (isUsedUp)
            changes.Add((spawner.GetBoardPosition().SavedPosition, CreateItemLeftBySpawner(spawner)));
        BoardPositionEntity.SetItems([.. changes]);

        return () =>
        {
            EventBus<BoardEvents.SpawnStarted>.Raise(new(spawner));
            if (picked != null)
            {
                Log.RunAndLogErrors(() => CountSpawnForTutorialAndSession(spawner, spentEnergy));
                ShowSpawnedItem(spawner, targetPosition);
            }
            if (isUsedUp)
                ShowUsedUpSpawner(spawner);
            session.SavePlayerData();
        };
    }

    /// <summary>Lets an auto spawner fill the free cells around it.</summary>
    /// <returns>True if there was a free cell.</returns>
    public bool TrySpawnIntoNeighborCells(ItemController spawner, AutoSpawnerBoardItem spawnerData)
    {
        var itemCount = (int)MathF.Ceiling(spawner.Entity.CurrentCapacity);
        var cells = grid.GetFreeNeighborCoordinatesDiagonalsLast(spawner.Entity.BoardIndex).Take(itemCount).ToList();
        if (cells.Count == 0)
            return false;
        foreach (var cell in cells)
        {
            var picked = spawnerData.PickRandomItem();
            if (picked?.Item != null)
                SpawnIntoNeighborCell(spawner, picked, grid.GetBoardPosition(cell)!);
        }
        spawner.Animations.PlayClick();
        spawner.Charging.ChangeSpawnerCapacity(-cells.Count, "autospawner spawn");
        return true;
    }

    private void SpawnIntoNeighborCell(ItemController spawner, SpawnableItem spawned, BoardPosition target)
    {
        BoardPositionEntity.SetItems((target.SavedPosition, CreateSpawnedItem(spawner, spawned)));
        ShowSpawnedItem(spawner, target);
    }

    private SpawnableItem? PickItemToSpawn(ItemController spawner, int spentEnergy)
    {
        var remainingItemCount = (int)spawner.Entity.CurrentCapacity;
        switch (spawner.Data)
        {
            case RechargingSpawnerBoardItem rechargingSpawner when !session.IsEventBoard && spawner.Entity.SpawnsTutorialItems():
                return rechargingSpawner.PickNextTutorialItem(spawner.Entity, tutorial.ActiveStep?.MaxTutorialItemCount ?? int.MaxValue);
            case RechargingSpawnerBoardItem rechargingSpawner:
                return RaiseLevelByEnergyMultiplier(rechargingSpawner.PickRandomItem(), spentEnergy);
            case PerishableSpawnerBoardItem box:
                return RaiseLevelByEnergyMultiplier(box.PickNextItem(remainingItemCount, spawner.Entity.Contents), spentEnergy);
            case ChestBoardItem chest:
                return KeepIfAllowedOnBoard(chest.PickNextItem(remainingItemCount));
            case TaskSupportChestBoardItem chest:
                var neededItem = session.BoardData.GetItemData(TaskSupportChestHandler.Current!.PickItemFromChest(chest));
                return neededItem == null ? null : KeepIfAllowedOnBoard(new() { Item = neededItem });
            default:
                return null;
        }
    }

    private SpawnableItem? RaiseLevelByEnergyMultiplier(SpawnableItem? picked, int spentEnergy) =>
        picked?.Item == null
            ? null
            : new()
            {
                Item = CurrentGame.EnergyMultiplier.GetItemUpgradedByMultiplier(
                    picked.Item,
                    spentEnergy,
                    session.BoardData,
                    session.IsEventBoard
                ),
                IsInJelly = picked.IsInJelly,
            };

    private static SpawnableItem? KeepIfAllowedOnBoard(SpawnableItem? picked)
    {
        if (picked?.Item == null || picked.Item.CanBeSpawnedOntoBoard())
            return picked?.Item == null ? null : picked;
        LogManager.LogWarningAlways("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        return null;
    }

    private static ItemEntity CreateSpawnedItem(ItemController spawner, SpawnableItem spawned)
    {
        // The text that names the spawner in the spawned item's reward history.
        var source = spawner.Data is PerishableSpawnerBoardItem ? $"{spawner.Data}" : $"{spawner.Entity}";
        return ItemEntityFactory.Create(spawned.Item.ToItemInfo().ToSavedItem(), source, isJelly: spawned.IsInJelly);
    }

    private static ItemEntity? CreateItemLeftBySpawner(ItemController spawner)
    {
        if (spawner.Data is not PerishableSpawnerBoardItem { Remains: { } remains })
            return null;
        var entity = ItemEntityFactory.Create(remains.ToItemInfo(), $"{spawner.Entity}");
        if (remains is MachineBoardItem)
            entity.CurrentTaskIndex = spawner.Entity.CurrentTaskIndex;
        return entity;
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
        var position = spawner.GetBoardPosition();
        Log.RunAndLogErrors(() => PlaySpawnerVanishEffect(FindVanishEffectName(spawner), spawner.Node.WorldPosition));
        placer.ShowItemRemoval(spawner);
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
        if (effectName == null)
            return;
        VisualEffects.Play(effectName, position);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
