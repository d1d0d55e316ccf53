namespace RibbonRoom;

/// <summary>Where an item on the board comes from. This decides its animation, its selection and what is reported.</summary>
public enum ItemOrigin
{
    /// <summary>Loaded from the save. Such an item is also accepted on a locked cell.</summary>
    Loaded,
    FromCloud,

    /// <summary>The extra item that takes the place of a destroyed bubble.</summary>
    FromBubble,

    /// <summary>The item that replaces an empty spawner.</summary>
    Remains,

    /// <summary>Chosen by the player from a box that offers several items.</summary>
    Unpacked,
    Merged,
    FromSpawner,

    /// <summary>From a spawner that disappears when it is empty, such as a box.</summary>
    FromBox,

    /// <summary>A bubble or extra item that a merge adds on another cell.</summary>
    BesideMerge,
    Upgraded,
    CutOff,

    // FromBag, FromBin and Won: from a button or panel beside the board.
    FromBag,
    FromBin,
    Won,

    // Moved, Swapped and SteppedAside: from another cell of the board.
    Moved,
    Swapped,
    SteppedAside,
}
