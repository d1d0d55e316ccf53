/*
 * Copies the same four values from whichever config record a chest has, so callers need not tell
 * the kinds apart. A level-based record is tried first, then the plain one.
 */
namespace RibbonRoom;

/// <summary>The balance values that plain and level-based chests keep in records of different kinds.</summary>
public readonly record struct ChestSettings(int GemSkipAmount, int GemDecreaseCount, bool UsesEnergy, bool NonProbabilistic)
{
    public static ChestSettings Of(BoardItemChestSpawner chest)
    {
        if (chest is LevelBasedChestSpawner levelBased && levelBased.GetConfigAdaptor() is { } byLevel)
            return new(byLevel.GetGemSkipAmount(), byLevel.GetGemDecreaseCount(), byLevel.GetUsesEnergy(), byLevel.GetNonProbabilistic());
        // Also reached by a level-based chest without a level record. With no record at all, the
        // amounts are 0 and the flags false.
        return chest.GetConfigAdaptor() is { } plain
            ? new(plain.GetGemSkipAmount(), plain.GetGemDecreaseCount(), plain.GetUsesEnergy(), plain.GetNonProbabilistic())
            : default;
    }
}
