/*
 * Keeps the starter pack's saved progress and settles, from the level given at creation, whether
 * the pack is disabled: level 6 leaves it enabled, level 7 disables it.
 */
namespace VevazAzovaz.Shop;

/// <summary>The saved state of the one-time starter pack.</summary>
public partial class StarterPackEntity
{
    private const int LastLevelOffered = 6;

    public int StarterPackShownAtLevel;
    public long StarterPackFinishTime;
    public int StarterPackAutoShowCount;
    public long StarterPackLastShowTimeMs;
    public bool StarterPackDisabled;

    public StarterPackEntity()
    {
    }

    public StarterPackEntity(int createdAtLevel) => StarterPackDisabled = createdAtLevel > LastLevelOffered;
}
