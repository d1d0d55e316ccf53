namespace RibbonRoom;

/// <summary>A feature that depends on which items are current.</summary>
public interface IItemChainFollower
{
    /// <summary>Called when newer versions of item chains have replaced older ones.</summary>
    void OnItemChainsChanged();
}
