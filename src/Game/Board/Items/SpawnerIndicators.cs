/*
 * Brings a spawner's marks in line with its present state each time Update is called. An item that
 * is wrapped or has no readiness loses its marks; otherwise the readiness picks which of them
 * show.
 */
namespace RibbonRoom;

/// <summary>Shows whether a spawner can be used: its particles, its energy mark or its countdown.</summary>
/// <param name="parent">The node of the energy mark.</param>
public sealed class SpawnerIndicators(ItemViewParts parts, ItemEffectsController effects, Node parent)
{
    public void Update(ItemRuntimeData item)
    {
        var data = item.BoardItemData;
        if (item.ItemEntity.IsInJellyOrBubbleOrBox() || SpawnerRules.FindReadiness(data, item.ItemEntity) is not { } readiness)
        {
            effects.HideSpawnerParticle();
            parts.Hide<ItemSpawnerEnergyView>();
            parts.Find<ItemCountdownView>()?.SetShown(false);
            return;
        }
        // While the hint plays, the marks stay as the last call left them; only the hiding above
        // still goes through.
        if (item.IsMergeHintPlaying)
            return;

        var isReady = readiness == SpawnerReadiness.Ready;
        if (isReady && data is TapSpawnerBoardItem or PerishableSpawnerBoardItem { Config.UsesEnergy: true })
            parts.Show<ItemSpawnerEnergyView>(parent);
        else
            parts.Hide<ItemSpawnerEnergyView>();
        effects.SetSpawnerParticleActive(isReady);
        // Only this branch may create the countdown. The other one uses Find, so a missing
        // countdown is not made just to be hidden.
        if (readiness is SpawnerReadiness.Empty or SpawnerReadiness.Unlocking)
            parts.Show<ItemCountdownView>().SetShown(true);
        else
            parts.Find<ItemCountdownView>()?.SetShown(false);
    }
}
