/*
 * Holds the saved records of the shop's offers, together with the player level at which this state
 * was created. The constructor that takes a level fills in every part at once. An instance made
 * with the empty constructor has null parts until GenerateEntitiesIfNull is called.
 */
namespace VevazAzovaz.Shop;

/// <summary>The shop's saved state.</summary>
public partial class ShopEntity
{
    public int CreatedAtLevel;
    public StarterPackEntity StarterPackEntity = null!;
    public DailyBundlesEntity DailyBundlesEntity = null!;
    public DayDetailsEntity DayDetailsEntity = null!;
    public OutOfEnergyPackEntity OutOfEnergyPackEntity = null!;
    public DailySuppliesEntity DailySuppliesEntity = null!;

    public ShopEntity()
    {
    }

    public ShopEntity(int level)
    {
        CreatedAtLevel = level;
        GenerateEntitiesIfNull();
    }

    /// <summary>Completes a record that an older version saved.</summary>
    public void GenerateEntitiesIfNull()
    {
        // Zero counts as not recorded. The level must be settled before the next line, because the
        // starter pack decides from it whether it is disabled; with no board entity it becomes 1.
        if (CreatedAtLevel == 0) CreatedAtLevel = MasterController.Instance?.BoardEntity?.User.Level ?? 1;
        StarterPackEntity ??= new(CreatedAtLevel);
        DailyBundlesEntity ??= new([]);
        DayDetailsEntity ??= new();
        OutOfEnergyPackEntity ??= new();
        DailySuppliesEntity ??= new();
    }
}
