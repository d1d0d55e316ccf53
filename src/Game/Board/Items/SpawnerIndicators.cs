namespace RibbonRoom;

/// <summary>Shows whether a spawner can be used: its particles, its energy mark or its countdown.</summary>
/// <param name="parent">The node of the energy mark.</param>
public sealed class SpawnerIndicators(ItemViewParts parts, ItemEffectsController effects, Node parent)
{
    public void Update(ItemRuntimeData item)
    {
        if (item.ItemEntity.IsInJellyOrBubbleOrBox() || FindShownState(item.BoardItemData, item.ItemEntity) is not { } shownState)
        {
            effects.HideSpawnerParticle();
            parts.Hide<ItemSpawnerEnergyView>();
            parts.Find<ItemCountdownView>()?.SetShown(false);
            return;
        }
        if (item.IsMergeHintPlaying)
            return;

        if (shownState.ShowsEnergy)
            parts.Show<ItemSpawnerEnergyView>(parent);
        else
            parts.Hide<ItemSpawnerEnergyView>();
        effects.SetSpawnerParticleActive(shownState.IsReady);
        if (shownState.IsCharging)
            parts.Show<ItemCountdownView>().SetShown(true);
        else
            parts.Find<ItemCountdownView>()?.SetShown(false);
    }

    /// <summary>Returns null if the item is not a spawner.</summary>
    private static (bool IsReady, bool ShowsEnergy, bool IsCharging)? FindShownState(BoardItemData data, ItemEntity entity)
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
            RechargingSpawnerBoardItem => (IsReady: hasCapacity, ShowsEnergy: hasCapacity, IsCharging: !hasCapacity),
            _ => null,
        };
    }
}
