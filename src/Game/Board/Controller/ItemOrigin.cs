namespace RibbonRoom;

/// <summary>Where an item on the board comes from. How it moves, whether it is selected and what reports say follow from that.</summary>
public enum ItemOrigin
{
    /// <summary>It has lain there before the board was shown, whatever the cell is like.</summary>
    Loaded,
    FromCloud,

    /// <summary>What a burst bubble leaves.</summary>
    FromBubble,

    /// <summary>What a spawner that has run out leaves.</summary>
    Remains,

    /// <summary>Chosen out of a pick box.</summary>
    Unpacked,
    Merged,
    FromSpawner,

    /// <summary>Out of a spawner that runs out.</summary>
    FromBox,

    /// <summary>A bubble or an extra that a merge leaves beside it.</summary>
    BesideMerge,
    Upgraded,
    CutOff,

    // From a button or panel beside the board.
    FromBag,
    FromBin,
    Won,

    // It has been on the board before.
    Moved,
    Swapped,
    SteppedAside,
}
