/*
 * Maps the set number, and for some sets the level, of a chest or perishable spawner to the name
 * of its vanishing burst. OfChest and OfPerishable list their candidates in order of precedence,
 * and First returns the first fitting one with a non-null effect. If there is none the result is
 * null, so callers must allow for having no burst.
 */
namespace VevazAzovaz.Board;

/// <summary>Chooses the burst in which a used-up chest or box disappears: the first that fits and is authored.</summary>
public static class VanishingEffects
{
    /// <summary>
    /// Works by set number alone: 240 gives SetArtisansBoxParticle, while 126 lies just outside the
    /// first range, fits no row and gives null.
    /// </summary>
    public static string? OfChest(BoardItemData chest, BoardParticleData particles) =>
        First(
            (
                chest.SetID
                    is (>= 111 and <= 125)
                        or 130
                        or 190
                        or 260
                        or 270
                        or (>= 401 and <= 403)
                        or (>= 411 and <= 413)
                        or (>= 601 and <= 612),
                particles.SetTreasureBoxParticle
            ),
            (chest.SetID == 190, particles.SetWonderChestParticle),
            (chest.SetID == 180, particles.SetBlueChestParticle),
            (chest.SetID == 170, particles.SetPinkChestParticle),
            (chest.SetID is 240 or 241, particles.SetArtisansBoxParticle),
            (chest.SetID == 250, particles.SetAchievementChestParticle)
        );

    public static string? OfPerishable(BoardItemData spawner, BoardData board, BoardParticleData particles)
    {
        var (set, level) = (spawner.SetID, spawner.Level);
        var giftBoxLevel = VeskModelBalanceConfig.GetBalanceConfig().BalanceItemSetConfig.UseVariantItemDictionary ? 5 : 4;
        // The "or" patterns bind tighter than &&, so a level condition covers the whole list of
        // sets beside it: set 340 fits the surprise box row only at level 1. Order matters too: on
        // an event board, set 402 gets EventPerishableParticle, and SetTicketParticle only if that
        // one is null.
        return First(
            (set == 51 && level == 4, particles.CoffeeCupParticle),
            (set == 41 && level == giftBoxLevel, particles.GiftBoxParticle),
            (set is 300 or 310 or 320 or 330 or 340 or 350 && level == 1, particles.SurpriseBoxParticle),
            (set == 98, particles.Set98Particle),
            (set == 100, particles.Set100Particle),
            (set == 101, particles.Set101Particle),
            (set == 102, particles.Set102Particle),
            (board.DiscoveryBoxIdList.Contains(set), particles.SetDiscoveryBoxParticle),
            (set is 60 or 160 or 360 or 600 or 6000, particles.SetEnergyBoxParticle),
            (set == 1000, particles.Set1000Particle),
            (set == 70, particles.Set70Particle),
            (board.IsEvent(), particles.EventPerishableParticle),
            (level == 2 && set is 3000 or 3010 or 3021 or 3023 or 3025 or 3027, particles.Set98Particle),
            (set is 260 or (>= 401 and <= 403) or (>= 411 and <= 413), particles.SetTicketParticle)
        );
    }

    private static string? First(params ReadOnlySpan<(bool Fits, string? Effect)> rows)
    {
        foreach (var (fits, effect) in rows)
            if (fits && effect != null)
                return effect;
        return null;
    }
}
