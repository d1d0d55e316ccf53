namespace RibbonRoom;

/// <summary>Who goes first at home.</summary>
public enum PopupPriority
{
    /// <summary>Her tap, her win or her purchase leads to it.</summary>
    Hers,
    News,
    Gift,

    /// <summary>It leads away from home, so the day's gift is taken first.</summary>
    Lesson,
    Daily,
    Offer,
}
