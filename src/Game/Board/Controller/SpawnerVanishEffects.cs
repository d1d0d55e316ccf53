/*
 * Picks an effect name by walking through a list of conditions paired with effects. Both public
 * methods build such a list from the item set, level and board, and FindFirstMatchingEffectName
 * returns the first effect that fits and is not null. The order of the rows therefore decides
 * between overlapping conditions.
 */
namespace RibbonRoom;

/// <summary>
/// Chooses the effect with which an empty chest or box disappears. If several effects match, the first one that exists is used.
/// </summary>
public static class SpawnerVanishEffects
{
    public static string? FindChestEffectName(BoardItemData chest, BoardParticleData particles) =>
        FindFirstMatchingEffectName(
            (chest.SetID == ItemSetIDs.BlueChest, particles.SetBlueChestParticle),
            (chest.SetID == ItemSetIDs.PinkChest, particles.SetPinkChestParticle),
            (chest.SetID is ItemSetIDs.ArtisansChest or ItemSetIDs.MastersChest, particles.SetArtisansBoxParticle),
            (chest.SetID == ItemSetIDs.TrophyChest, particles.SetAchievementChestParticle),
            (true, particles.SetTreasureBoxParticle),
            (chest.SetID == ItemSetIDs.WonderChest, particles.SetWonderChestParticle)
        );

    /// <param name="hasNoReplacement">
    /// True if no other item takes the place of the spawner. In this case, there is always an effect.
    /// </param>
    public static string? FindPerishableSpawnerEffectName(
        BoardItemData spawner,
        bool hasNoReplacement,
        BoardData board,
        BoardParticleData particles
    )
    {
        var set = spawner.SetID;
        var level = spawner.Level;
        // The gift box that gets its own effect is level 5 when the variant item dictionary is in
        // use, and level 4 otherwise.
        var giftBoxLevel = board.ItemSetsConfig.UseVariantItemDictionary ? 5 : 4;
        // Rows for particular sets stand above the event row, so a thank-you box keeps its own
        // effect on an event board. A lucky ticket stands below it and there gets
        // EventPerishableParticle, or SetTicketParticle if the event effect is null. The last row
        // applies only to a spawner that leaves nothing behind.
        return FindFirstMatchingEffectName(
            (set == ItemSetIDs.Coffee && level == 4, particles.CoffeeCupParticle),
            (set == ItemSetIDs.Gifts && level == giftBoxLevel, particles.GiftBoxParticle),
            (ItemSetIDs.IsSurpriseBox(set) && level == 1, particles.SurpriseBoxParticle),
            (set == ItemSetIDs.BeautyParcel, particles.Set98Particle),
            (set == ItemSetIDs.SpaParcel, particles.Set100Particle),
            (set == ItemSetIDs.CraftParcel, particles.Set101Particle),
            (set == ItemSetIDs.FashionParcel, particles.Set102Particle),
            (board.DiscoveryBoxIdList.Contains(set), particles.SetDiscoveryBoxParticle),
            (ItemSetIDs.IsEnergyBox(set), particles.SetEnergyBoxParticle),
            (set == ItemSetIDs.ThankYouBox, particles.Set1000Particle),
            (set == ItemSetIDs.PiggyBank, particles.Set70Particle),
            (board.IsEventBoard(), particles.EventPerishableParticle),
            (set == ItemSetIDs.LuckyTicket || ItemSetIDs.IsCurrencyTicket(set), particles.SetTicketParticle),
            (hasNoReplacement, particles.GiftBoxParticle)
        );
    }

    private static string? FindFirstMatchingEffectName(params ReadOnlySpan<(bool Fits, string? Effect)> candidates)
    {
        // A row that fits but has no effect is passed over, and the search goes on with the rows
        // below it.
        foreach (var (fits, effect) in candidates)
            if (fits && effect != null)
                return effect;
        return null;
    }
}
