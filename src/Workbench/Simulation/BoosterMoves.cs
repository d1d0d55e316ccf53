namespace Workbench;

/// <summary>Uses boosters for items that a task needs.</summary>
internal sealed class BoosterMoves(HeadlessGame game, SimulatedPointer pointer, BoardOverview overview)
{
    /// <summary>The player uses boosters only for items of this level or higher.</summary>
    private const int MinItemLevelForBooster = 5;

    private const float SecondsToWaitAfterBooster = 3;

    private static IEnumerable<BoosterButton> BoosterButtons => Node.Root.GetComponentInChildren<BoosterTray>()?.BoosterButtons ?? [];

    /// <summary>Uses one booster for an item or spawner that a task needs, or for a valuable item in a bubble.</summary>
    public bool TryUseAnyBooster()
    {
        if (game.Board.EventEntity != null)
            return false;
        var ownedItems = overview.MovableItems.Select(item => item.ToItemInfo()).ToList();
        var unneededItems = overview.GetUnneededItems();
        var missingItems = overview.UncompletedTasks.SelectMany(task => BoardOverview.GetMissingItems(task, ownedItems)).ToList();

        ItemController? FindUnneededItem(int levelsBelowMissingItem) =>
            unneededItems.Find(item =>
                missingItems.Exists(missing =>
                    missing.Level >= MinItemLevelForBooster
                    && missing.SetID == item.Entity.SetID
                    && missing.Level == item.Entity.Level + levelsBelowMissingItem
                )
            );

        var itemToUpgrade = FindUnneededItem(levelsBelowMissingItem: 1);
        var itemToSplit = FindUnneededItem(levelsBelowMissingItem: -1);
        var emptySpawner = overview.MovableItems.FirstOrDefault(item =>
            item.Entity.SpawnerState == SpawnerState.NO_CAPACITY
            && missingItems.Exists(missing => BoardOverview.CanSpawnItemSet(item.Data, missing.SetID))
        );
        var bubbledItem = game.Board.Items.FirstOrDefault(item => item.Entity is { IsBubbled: true, Level: >= MinItemLevelForBooster });
        return TryUseBooster(BoosterType.Wand, itemToUpgrade)
            || TryUseBooster(BoosterType.Axe, itemToSplit)
            || TryUseBooster(BoosterType.Charger, emptySpawner)
            || TryUseBooster(BoosterType.Dart, bubbledItem);
    }

    private bool TryUseBooster(BoosterType boosterType, ItemController? target)
    {
        if (target == null)
            return false;
        var booster = BoosterButtons.FirstOrDefault(button => button.ID == (int)boosterType);
        if (booster?.BoosterEntity is not { IsUnlocked: true, BoosterCount: > 0 } || booster.LockIcon.Active)
            return false;
        var possibleTargets = booster.FindTargetPositions(out _);
        if (possibleTargets?.Exists(position => position.Item == target.Entity) != true)
            return false;
        UseBoosterIfStillPossible(booster, target);
        return true;
    }

    private void UseBoosterIfStillPossible(BoosterButton booster, ItemController target)
    {
        pointer.Wait(SimulatedPointer.SecondsToDecide);
        if (!pointer.CanPlayOnBoard)
            return;
        pointer.Tap(SimulatedPointer.GetScreenPosition(booster.Button.Node));
        if (!booster.IsChoosingTarget)
        {
            // The button ignores a second tap for a moment, and each further tap prolongs this.
            game.RunFor(SimulatedPointer.SecondsBetweenTaps);
            return;
        }
        pointer.Tap(pointer.GetItemPosition(target), SecondsToWaitAfterBooster);
        // The booster found no target and is still selected, so Escape cancels it.
        if (booster.IsChoosingTarget)
            game.PressKey(Key.Escape);
    }
}
