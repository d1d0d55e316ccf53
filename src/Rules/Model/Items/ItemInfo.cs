/*
 * Identifies a kind of item by value: two instances with the same set and level are equal and have
 * the same hash code.
 */
namespace RibbonRoom;

/// <summary>A kind of item: its set and its level in the set, from 1.</summary>
public struct ItemInfo(int setID, int level) : IEquatable<ItemInfo>
{
    public int SetID = setID;
    public int Level = level;

    public static ItemInfo Empty => default;

    public static bool operator ==(ItemInfo a, ItemInfo b) => a.Equals(b);

    public static bool operator !=(ItemInfo a, ItemInfo b) => !a.Equals(b);

    public readonly ItemInfo GetItemInCurrentChainVersion() => new(CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(SetID), Level);

    public readonly bool Equals(ItemInfo other) => SetID == other.SetID && Level == other.Level;

    public override readonly bool Equals(object? obj) => obj is ItemInfo other && Equals(other);

    /// <summary>
    /// An overflow wraps around instead of throwing. Set 2 and level 3 give 794 ^ 3 = 793.
    /// </summary>
    public override readonly int GetHashCode() => unchecked(SetID * 397) ^ Level;

    public override readonly string ToString() => $"{SetID}_{Level}";
}
