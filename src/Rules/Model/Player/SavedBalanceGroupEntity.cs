/*
 * Holds a balance group number and its flags; one constructor reads the current group from
 * BalanceConfig and logs it, the parameterless one leaves the defaults.
 */
namespace RibbonRoom;

/// <summary>The player's balance group, as it was saved last.</summary>
public class SavedBalanceGroupEntity
{
    public int SavedGroup;
    public int IsDefault;
    public bool RolloutUser;
    public bool RolloutUserXpFixed;

    public SavedBalanceGroupEntity() { }

    public SavedBalanceGroupEntity(bool set)
    {
        SavedGroup = BalanceConfig.GetBalanceTestGroupNumber();
        LogManager.LogAlways($"BalanceRollout Entity created with group: {SavedGroup}");
    }
}
