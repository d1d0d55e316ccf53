namespace RibbonRoom;

/// <summary>Shows whether a spawner can be used: its particles, its energy mark or its countdown.</summary>
public static class SpawnerIndicators
{
    public static void Update(ItemController item)
    {
        if (!item.IsSpawner() || item.Entity.IsInJellyOrBubbleOrBox())
        {
            item.ItemEffectsController.HideSpawnerParticle();
            item.Parts.Hide<ItemSpawnerEnergyView>();
            item.Parts.Find<ItemCountdownView>()?.SetShown(false);
            return;
        }
        if (item.ItemRuntimeData.IsMergeHintPlaying)
            return;

        var (isReady, showsEnergy, isCharging) = GetShownState(item.Data, item.Entity);
        if (showsEnergy)
            item.Parts.Show<ItemSpawnerEnergyView>(item.SpawnerIndicatorsParent);
        else
            item.Parts.Hide<ItemSpawnerEnergyView>();
        item.ItemEffectsController.SetSpawnerParticleActive(isReady);
        if (isCharging)
            item.Parts.Show<ItemCountdownView>().SetShown(true);
        else
            item.Parts.Find<ItemCountdownView>()?.SetShown(false);
    }

    private static (bool IsReady, bool ShowsEnergy, bool IsCharging) GetShownState(BoardItemData data, ItemEntity entity)
    {
        var hasCapacity = entity.SpawnerState != SpawnerState.NO_CAPACITY;
        return data switch
        {
            PerishableSpawnerBoardItem perishable => (IsReady: true, ShowsEnergy: perishable.Config.UsesEnergy, IsCharging: false),
            ChestBoardItem => (
                IsReady: entity.ChestState == ChestState.CHARGED,
                ShowsEnergy: false,
                IsCharging: entity.ChestState == ChestState.CHARGING
            ),
            AutoSpawnerBoardItem => (IsReady: hasCapacity, ShowsEnergy: false, IsCharging: !hasCapacity),
            _ => (IsReady: hasCapacity, ShowsEnergy: hasCapacity, IsCharging: !hasCapacity),
        };
    }
}
